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

/**
 * The first pages of a PDF document, all of them by default: of the one at an address, or of the given bytes. Aborting
 * `use` lets the document go.
 */
export async function readPdf(
  source: string | ArrayBuffer,
  use: AbortSignal,
  count = Infinity,
): Promise<PDFPageProxy[]> {
  const { worker, failure } = (reader ??= startReader());
  const opening = getDocument({
    ...(typeof source === 'string' ? { url: source } : { data: source }),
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

/** Why nobody could read the document: it asks for a password, or isn't one. */
export async function pdfFault(file: Blob): Promise<'locked' | 'damaged' | undefined> {
  const use = new AbortController();
  try {
    await readPdf(await file.arrayBuffer(), use.signal, 1);
    return undefined;
  } catch (error) {
    // Any other failure is the reader's own.
    const { name } = error as Error;
    return name === 'PasswordException' ? 'locked' : name === 'InvalidPDFException' ? 'damaged' : undefined;
  } finally {
    use.abort();
  }
}
