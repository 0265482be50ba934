/** Sent to every window after a write that only the server holds. */
export interface CompanyChange {
  readonly actor: string;
  readonly companyId: string;
}
