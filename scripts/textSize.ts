/**
 * Runs in a page and writes all text larger, in percent, as Android's web view does where the phone's font is larger: font
 * sizes and line heights grow, other lengths in `px`, `em` and `rem` don't. The first font of these phones has no Chinese
 * signs, which makes `ic` another name for `em`; `ch` and `rlh` grow. Needs a browser that plays a phone (`isMobile`).
 */
export function enlargeText(percent: number): void {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(`
    @font-face { font-family: Roboto; src: local('Liberation Sans'); }
    @font-face { font-family: Roboto; src: local('Liberation Sans Bold'); font-weight: 700; }
    html { text-size-adjust: ${percent}% !important; }`)
  document.adoptedStyleSheets = [sheet]
}
