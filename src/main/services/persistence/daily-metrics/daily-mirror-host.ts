import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';

/** What the daily metric mirror needs from the store around its connection. */
export interface DailyMirrorHost {
  /** The signed-in user and the company they work in. */
  account(): DailyMirrorScope | null;
  owner(): string | null;
  scopeRevision(): string;
  inputRevision(subject: string): string | null;
  recordDerivedClientChange(...subjects: readonly string[]): void;
  recordDerivedGlobalChange(): void;
}

/** The scope, as long as the mirror belongs to its user. */
export function ownersScope(host: DailyMirrorHost): DailyMirrorScope | null {
  const scope = host.account();
  return scope && scope.actorId === host.owner() ? scope : null;
}

/** Whether the mirror still belongs to the account, with the rights, that a work began with. */
export function isSameScope(
  host: DailyMirrorHost,
  { actorId, companyId }: DailyMirrorScope,
  scopeRevision: string,
): boolean {
  const current = ownersScope(host);
  return (
    current?.actorId === actorId &&
    current.companyId === companyId &&
    host.scopeRevision() === scopeRevision
  );
}
