/** A staged set belongs to one user, one company and one conversation. */
export const setVideoDraftKey = (
  actor: string | null | undefined,
  company: string | null | undefined,
  conversationId: string,
): string => JSON.stringify([actor ?? null, company ?? null, conversationId]);
