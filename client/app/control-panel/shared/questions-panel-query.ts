/** Returns URL parameters for the questions panel. `search` is the id of a question, patient or doctor. */
export const questionsPanelQuery = (
  search: string | undefined,
  { assigned, answered }: { assigned?: boolean; answered?: boolean } = {},
) => ({ search, assigned: assigned ?? 'all', answered: answered ?? 'all', type: 'all', page: 1 });
