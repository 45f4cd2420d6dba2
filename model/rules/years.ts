/** "un an", "3 ani", "30 de ani"; "1 year", "3 years". */
export function inYears(count: number, romanian: boolean): string {
  if (count === 1) return romanian ? 'un an' : '1 year';
  if (!romanian) return `${count} years`;
  const rest = count % 100;
  return count && (!rest || rest >= 20) ? `${count} de ani` : `${count} ani`;
}
