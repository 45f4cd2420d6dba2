/**
 * Builds a first-page query; an unset filter becomes 'all', false stays false.
 */
export const questionsPanelQuery = (
  search: string | undefined,
  { assigned, answered }: { assigned?: boolean; answered?: boolean } = {},
) => ({ search, assigned: assigned ?? 'all', answered: answered ?? 'all', type: 'all', page: 1 });
