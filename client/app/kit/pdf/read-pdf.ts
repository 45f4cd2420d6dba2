import { getDocument, PDFPageProxy, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs';

/** The thread that reads all documents; started anew when it has failed. */
let reader: ReturnType<typeof startReader> | undefined;

function startReader() {
  const thread = new Worker(new URL('./pdf.worker', import.meta.url), { type: 'module' });
  const failure = new Promise<never>((_, reject) => {
    thread.addEventListener('error', (error) => {
      reader = undefined;
      reject(error);
    });
  });
  // The library's types allow for no port here.
  return { worker: new PDFWorker({ port: thread as unknown as undefined }), failure };
}

/** The first pages of a PDF document, all of them by default; aborting `use` lets the document go. */
export async function readPdf(address: string, use: AbortSignal, count = Infinity): Promise<PDFPageProxy[]> {
  const { worker, failure } = (reader ??= startReader());
  const opening = getDocument({
    url: address,
    worker,
    // What only some documents need: decoders of scanned pages, and fonts that they don't bring along.
    wasmUrl: '/assets/pdf/wasm/',
    standardFontDataUrl: '/assets/pdf/standard_fonts/',
  });
  use.addEventListener('abort', () => void opening.destroy());
  const document = await Promise.race([opening.promise, failure]);
  const length = Math.min(count, document.numPages);
  return Promise.all(Array.from({ length }, (_, at) => document.getPage(at + 1)));
}
