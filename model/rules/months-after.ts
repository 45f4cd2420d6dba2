/** The same day and time so many months later, or the last day of that month. */
export function monthsAfter(date: Date, months: number): Date {
  const later = new Date(date);
  later.setMonth(later.getMonth() + months);
  if (later.getDate() !== date.getDate()) later.setDate(0);
  return later;
}
