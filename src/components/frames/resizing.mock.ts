import { vi } from 'vitest'

// Nothing changes its size in tests.
vi.stubGlobal(
  'ResizeObserver',
  class {
    observe() {}
    disconnect() {}
  },
)
