import { getDocument, GlobalWorkerOptions } from 'pdfjs-dist/legacy/build/pdf.mjs'
import PdfWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker'

// Web views can't show a PDF by themselves, as most browsers do.

/** Chinese documents often leave their fonts to the reader: these tell which signs their texts mean. Scans need the others. */
const helpers = import.meta.glob<string>(
  [
    '/node_modules/pdfjs-dist/cmaps/{Adobe-GB1-UCS2,GB-EUC-?,GBK-EUC-?,GBKp-EUC-?,GBK2K-?,UniGB-UCS2-?,UniGB-UTF16-?}.bcmap',
    '/node_modules/pdfjs-dist/wasm/{jbig2,openjpeg}.wasm',
  ],
  { query: '?url', import: 'default', eager: true },
)
class Helpers {
  async fetch({ filename }: { filename: string }) {
    const [, address] = Object.entries(helpers).find(([path]) => path.endsWith(`/${filename}`)) ?? []
    if (!address) throw new Error(`no ${filename}`)
    return new Uint8Array(await (await fetch(address)).arrayBuffer())
  }
}

interface PdfPage {
  /** Width by height. */
  ratio: number
  /** Answers how to stop it: two drawings on one canvas don't go together. */
  draw: (canvas: HTMLCanvasElement, width: number) => () => void
}
export interface Pdf {
  pages: PdfPage[]
  close: () => void
}

/** Rejects when the file is damaged or locked by a password. */
export async function openPdf(file: Blob): Promise<Pdf> {
  GlobalWorkerOptions.workerPort ??= new PdfWorker()
  const loading = getDocument({
    data: await file.arrayBuffer(),
    BinaryDataFactory: Helpers,
    useSystemFonts: true,
    isEvalSupported: false,
  })
  const pdf = await loading.promise
  const pages = await Promise.all(Array.from({ length: pdf.numPages }, (_, at) => pdf.getPage(at + 1)))
  return {
    close: () => void loading.destroy(),
    pages: pages.map(page => {
      const whole = page.getViewport({ scale: 1 })
      return {
        ratio: whole.width / whole.height,
        draw: (canvas, width) => {
          const viewport = page.getViewport({ scale: width / whole.width })
          Object.assign(canvas, { width, height: Math.round(viewport.height) })
          const drawing = page.render({ canvas, viewport })
          drawing.promise.catch(() => undefined)
          return () => drawing.cancel()
        },
      }
    }),
  }
}
