import { OPERATOR, SUPPORT_EMAIL } from '../../model/deployment';
import type { Invoice } from '../../model/records/invoice';
import { invoiceLines } from '../../model/rules/invoice-lines';
import { visiblePart } from '../data/visible';
import { sheet } from '../documents/sheet';
import { plainPath, reply, RequestHandler } from './request-handler';
import { readersOf } from './visitors';

export function invoiceAsPdf(invoice: Invoice): Buffer {
  const { number, transaction, question, fullName, location } = invoice;
  const lines = invoiceLines(invoice);
  const amount = (value: number) => `${value} RON`;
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
    ['Produs / Serviciu', (lines.isRefund ? 'Restituire ' : '') + lines.product],
    ['Cantitate', String(lines.quantity)],
    ['Preț unitar', amount(lines.unitPrice)],
    ['Valoare', amount(lines.basePrice)],
    [`TVA (${lines.vatRate}%)`, lines.vatRate && amount(lines.vat)],
    ['TOTAL', amount(lines.total)],
  ];

  return sheet(
    `Factura KV ${number}`,
    'FACTURA',
    pairs.filter(([, value]) => value !== undefined),
  );
}

/** Its patient alone may open it, and administrators. */
export const invoice: RequestHandler = (exchange) => {
  const { platform, response, url } = exchange;
  const [, id] = /^\/invoice\/([^/]+)$/.exec(plainPath(url)) ?? [];
  if (!id) return false;
  const found = platform.data.invoices.get(id);
  if (!found || !readersOf(exchange).some((call) => visiblePart(call, 'invoices', found))) {
    return reply(response, 'text/plain', 'Not found', 404);
  }
  response.setHeader('cache-control', 'no-store');
  return reply(response, 'application/pdf', invoiceAsPdf(found));
};
