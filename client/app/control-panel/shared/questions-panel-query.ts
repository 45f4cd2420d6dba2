/** The query under which the questions panel shows one question, or all of a user: `search` is the id. */
export const questionsPanelQuery = (
  search: string | undefined,
  { assigned, answered }: { assigned?: boolean; answered?: boolean } = {},
) => ({ search, assigned: assigned ?? 'all', answered: answered ?? 'all', type: 'all', page: 1 });
