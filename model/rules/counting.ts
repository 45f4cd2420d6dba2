/** A number before what it counts in Romanian, which from 20 on takes "de": "19 doctori", "20 de doctori". */
export const counting = (count: number): string => (count < 20 ? `${count}` : `${count} de`);
