export const newestFirst = (a: { createdAt?: Date }, b: { createdAt?: Date }): number =>
  Number(b.createdAt) - Number(a.createdAt);
