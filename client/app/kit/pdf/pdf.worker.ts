// Reads PDF documents beside the page's own thread; the build makes a file of its own from it.
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
