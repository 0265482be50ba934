/** The person behind a request, according to the access token and the account. */
export interface Caller {
  readonly userId: string;
  readonly companyId: string | null;
  readonly email: string;
  readonly roles: readonly string[];
  readonly sessionId: string;
}

export const holdsOne = (roles: readonly string[], wanted: readonly string[]): boolean =>
  roles.some((role) => wanted.includes(role));
