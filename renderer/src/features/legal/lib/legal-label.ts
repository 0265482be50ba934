import type { LegalReceipt } from '@shared/legal/legal';
import type { TFunction } from 'i18next';

type Subject = Pick<LegalReceipt, 'kind' | 'scope' | 'document'>;

/** The name of a requirement or receipt. The server may know kinds and scopes that we don't. */
export function legalLabel(t: TFunction, { kind, scope, document }: Subject): string {
  if (kind === 'health_consent')
    return t(`legal.scopes.${scope}`, { defaultValue: document?.title ?? scope });
  return document?.title ?? t(`legal.kinds.${kind}`, { defaultValue: kind });
}
