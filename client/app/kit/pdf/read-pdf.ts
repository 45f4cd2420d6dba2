import { getDocument, PDFPageProxy, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs';

let reader: ReturnType<typeof startReader> | undefined;

function startReader() {
  const thread = new Worker(new URL('./pdf.worker', import.meta.url), { type: 'module' });
  const failure = new Promise<never>((_, reject) => {
    thread.addEventListener('error', (error) => {
      reader = undefined;
      reject(error);
    });
  });
  return { worker: PDFWorker.create({ port: thread }), failure };
}

/** Loads the first `count` pages of a PDF document, from its URL or its bytes. Aborting `use` frees the document. */
export async function readPdf(
  source: string | ArrayBuffer,
  use: AbortSignal,
  count = Infinity,
): Promise<PDFPageProxy[]> {
  const { worker, failure } = (reader ??= startReader());
  const opening = getDocument({
    ...(typeof source === 'string' ? { url: source } : { data: source }),
    worker,
    // Some documents need decoders for scanned pages, or standard fonts that aren't embedded.
    wasmUrl: '/assets/pdf/wasm/',
    standardFontDataUrl: '/assets/pdf/standard_fonts/',
  });
  use.addEventListener('abort', () => void opening.destroy());
  const document = await Promise.race([opening.promise, failure]);
  const length = Math.min(count, document.numPages);
  return Promise.all(Array.from({ length }, (_, at) => document.getPage(at + 1)));
}

/** Returns "locked" for a document with a password, and "damaged" for a file that isn't a valid PDF document. */
export async function pdfFault(file: Blob): Promise<'locked' | 'damaged' | undefined> {
  const use = new AbortController();
  try {
    await readPdf(await file.arrayBuffer(), use.signal, 1);
    return undefined;
  } catch (error) {
    const { name } = error as Error;
    return name === 'PasswordException' ? 'locked' : name === 'InvalidPDFException' ? 'damaged' : undefined;
  } finally {
    use.abort();
  }
}
