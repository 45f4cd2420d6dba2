/*
 * Serves invoices as PDF or XML. `invoice` answers with one invoice in its owner's language, and
 * `periodInvoices` with the invoices of a period, for administrators. Both return false for other
 * paths, find out through `signedInUsers` who is asking, and reply 404 to anyone without access.
 * `invoiceLines` supplies the amounts for both formats, which `invoiceSheet` and `asXml` then
 * arrange.
 */
import { OPERATOR, SUPPORT_EMAIL } from '../../model/deployment';
import type { Invoice } from '../../model/records/invoice';
import { invoiceLines } from '../../model/rules/invoice-lines';
import { invoicesOfPeriod } from '../../model/rules/panel-lists';
import { visiblePart } from '../data/visible';
import { isAdmin } from '../ddp/handlers';
import { oneLine } from '../ddp/shapes';
import { Sheet, sheetsAsPdf } from '../documents/sheet';
import { languageOfUser } from '../notifications/notify';
import { plainPath, reply, RequestHandler } from './request-handler';
import { signedInUsers } from './browser-id';

const NOTE =
  'Factura circulă fără semnătură și ștampilă cf. art.V, alin (2) din Ordonanța nr.17/2015 si art. 319 alin (29) din Legea nr. 227/2015 privind Codul fiscal.';

/**
 * The keys are the Romanian texts as printed. A text without an entry, such as `TOTAL` or
 * `Client`, stays as it is, so a changed label needs the same change here.
 */
const english: Record<string, string> = {
  FACTURA: 'INVOICE',
  'Serie, număr': 'Series, number',
  Data: 'Date',
  Tranzacție: 'Transaction',
  Întrebare: 'Question',
  'Cod referință': 'Reference',
  Furnizor: 'Supplier',
  CUI: 'Tax ID',
  'Produs / Serviciu': 'Product / Service',
  Restituire: 'Refund',
  Cantitate: 'Quantity',
  'Preț unitar': 'Unit price',
  Valoare: 'Value',
  TVA: 'VAT',
  [NOTE]:
    'The invoice is valid without signature and stamp under art. V par. (2) of Ordinance no. 17/2015 and art. 319 par. (29) of Law no. 227/2015 on the Fiscal Code.',
};

function invoiceSheet(invoice: Invoice, isEnglish = false): Sheet {
  const inWords = (text: string) => (isEnglish && english[text]) || text;
  const { number, transaction, question, fullName, location } = invoice;
  const lines = invoiceLines(invoice);
  const amount = (value: number) => `${value.toFixed(2)} RON`;
  // A pair with an empty label continues the pair above it, and a pair of two empty strings leaves
  // a blank row.
  const pairs: [label: string, value: string | undefined][] = [
    ['Serie, număr', `KV ${number}`],
    ['Data', lines.date],
    ['Tranzacție', transaction || '-'],
    ['Întrebare', question],
    ['Cod referință', lines.reference],
    ['', ''],
    ['Furnizor', OPERATOR.name],
    ['', OPERATOR.address],
    ['CUI', (lines.vatRate ? 'RO' : '') + OPERATOR.taxId],
    ['', SUPPORT_EMAIL],
    ['', ''],
    ['Client', fullName],
    ['', lines.address],
    ['', location],
    ['', ''],
    ['Produs / Serviciu', (lines.isRefund ? `${inWords('Restituire')} ` : '') + lines.product],
    ['Cantitate', String(lines.quantity)],
    ['Preț unitar', amount(lines.unitPrice)],
    ['Valoare', amount(lines.basePrice)],
    [`${inWords('TVA')} (${lines.vatRate}%)`, lines.vatRate && amount(lines.vat)],
    ['TOTAL', amount(lines.total)],
  ];

  // Only `undefined` drops a line, so the blank rows stay. Without a VAT rate, for example, the
  // VAT line has no value and disappears.
  const known = pairs.filter(([, value]) => value !== undefined);
  return {
    heading: inWords('FACTURA'),
    lines: known.map(([label, value]) => [inWords(label), value]),
    note: inWords(NOTE),
  };
}

const asPdf = (title: string, invoices: Invoice[], isEnglish?: boolean) =>
  sheetsAsPdf(
    title,
    invoices.map((invoice) => invoiceSheet(invoice, isEnglish)),
  );

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/** Older records may contain control characters, which XML doesn't allow. */
const escaped = (value: unknown) => oneLine(String(value ?? '')).replace(/[&<>"]/g, (sign) => escapes[sign]!);
/**
 * Field names are written as they are, so they must be valid XML names. A missing value gives an
 * empty element.
 */
const xmlElement = (name: string, fields: Record<string, unknown>) =>
  `<${name}>${Object.entries(fields)
    .map(([field, value]) => `<${field}>${escaped(value)}</${field}>`)
    .join('')}</${name}>`;

function asXml(invoices: Invoice[]): string {
  const elements = invoices.map((invoice) => {
    // An invoice without a VAT rate gets 0 here, whereas the PDF leaves out the line.
    const { date, product, address, basePrice, vatRate = 0, vat, total } = invoiceLines(invoice);
    const fields = { number: `KV ${invoice.number}`, date, client: invoice.fullName, address, product };
    const amounts = { basePrice, vatRate, vat, total };
    return xmlElement('invoice', { ...fields, ...amounts });
  });
  return `<?xml version="1.0" encoding="UTF-8"?>\n<invoices>\n${elements.join('\n')}\n</invoices>\n`;
}

export const invoice: RequestHandler = (exchange) => {
  const { platform, response, url } = exchange;
  const [, id] = /^\/invoice\/([^/]+)$/.exec(plainPath(url)) ?? [];
  if (!id) return false;
  const found = platform.data.invoices.get(id);
  // A missing invoice and one that the user may not see get the same answer, so the reply doesn't
  // tell whether an id exists. One signed-in user with access is enough, as several can share a
  // network address.
  if (!found || !signedInUsers(exchange).some((call) => visiblePart(call, 'invoices', found))) {
    return reply(response, 'text/plain', 'Not found', 404);
  }
  response.setHeader('cache-control', 'no-store');
  // The language is that of the invoice's owner, even if an administrator opens it. Without an
  // owner on record, the text is Romanian.
  const patient = platform.data.users.get(found.owner);
  const isEnglish = !!patient && languageOfUser(patient) === 'en';
  const title = `${isEnglish ? 'Invoice' : 'Factura'} KV ${found.number}`;
  return reply(response, 'application/pdf', asPdf(title, [found], isEnglish));
};

export const periodInvoices: RequestHandler = (exchange) => {
  const { platform, response, url } = exchange;
  if (url.pathname !== '/invoices') return false;
  // Here the network address isn't enough, unlike for a single invoice: the session must match the
  // browser's cookie.
  const isAllowed = signedInUsers(exchange, { needsCookie: true }).some(isAdmin);
  if (!isAllowed) return reply(response, 'text/plain', 'Not found', 404);
  const [start, end] = ['start', 'end'].map((key) => url.searchParams.get(key) ?? '') as [string, string];
  const invoices = platform.data.invoices.find(invoicesOfPeriod({ start, end }));
  response.setHeader('cache-control', 'no-store');
  // Any value but exactly `true` gives the PDF.
  return url.searchParams.get('xml') === 'true'
    ? reply(response, 'application/xml; charset=utf-8', asXml(invoices))
    : reply(response, 'application/pdf', asPdf('Facturi', invoices));
};
