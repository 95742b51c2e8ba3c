/// <reference types="vite/client" />
/// <reference types="vite-plugin-pwa/client" />

declare module 'vue' {
  interface HTMLAttributes {
    [data: `data-${string}`]: unknown
  }
  interface VideoHTMLAttributes {
    srcObject?: MediaStream
  }
}
/**
 * Makes this file a module, so that the block above adds to Vue's types instead of replacing them.
 */
export {}
