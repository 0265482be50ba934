/** The tables whose deleted rows the recycle bin brings back, or removes for good. */
export const RESTORABLE_TABLES: ReadonlySet<string> = new Set([
  'workout_templates',
  'nutrition_templates',
  'supplement_templates',
  'surveys',
  'tasks',
  'exercises',
]);

type Id = string | null | undefined;

/** A row of the company, or a personal one of this user; never one of the shared catalogue. */
export const mayRestore = (
  row: { readonly company_id?: unknown; readonly user_id?: unknown },
  { userId, companyId }: { readonly userId?: Id; readonly companyId?: Id },
): boolean =>
  row.company_id ? row.company_id === companyId : Boolean(userId) && row.user_id === userId;
