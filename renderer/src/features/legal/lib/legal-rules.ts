import { isRecord, isText } from '@shared/core/guards';
import type { LegalDocumentVersion, LegalReceipt, LegalStatus } from '@shared/legal/legal';
import type { Language } from '@shared/text/language';

/** Whose documents are shown: a user's own, or with `companyId` the company's. */
export interface LegalScope {
  readonly userId: string;
  readonly companyId: string | undefined;
  readonly locale: Language;
}

/** What the user has entered below an open document. */
export interface Signature {
  readonly isDeclared: boolean;
  readonly name: string;
  readonly hasAuthority: boolean;
}

export const isSigned = (
  document: LegalDocumentVersion,
  { isDeclared, name, hasAuthority }: Signature,
): boolean => isDeclared && (!document.company_id || (name.trim() !== '' && hasAuthority));

/** Whether a receipt proves exactly the acceptance that was sent. */
export const confirmsAcceptance = (
  receipt: LegalReceipt,
  sent: { readonly id: string; readonly userId: string; readonly document: LegalDocumentVersion },
): boolean =>
  receipt.id === sent.id &&
  receipt.actor_id === sent.userId &&
  receipt.document_id === sent.document.id &&
  receipt.document_hash === sent.document.sha256 &&
  receipt.document?.id === sent.document.id &&
  receipt.document.sha256 === sent.document.sha256 &&
  !receipt.withdrawn_at &&
  (receipt.company_id ?? null) === (sent.document.company_id ?? null);

/** What is still under way after a withdrawal. Until it has ended, the scope can't be granted. */
export const withdrawalSteps = (
  { local_withdrawals, erasures = [] }: LegalStatus,
  scope: string,
) => [
  ...(local_withdrawals.includes(scope) ? (['localWithdrawal'] as const) : []),
  ...(erasures.some((each) => each.scope === scope && each.status !== 'completed')
    ? (['erasurePending'] as const)
    : []),
];

export const isWithdrawing = (status: LegalStatus): boolean =>
  status.requirements.some(({ scope }) => withdrawalSteps(status, scope).length > 0);

/** The text and every annex. An annex of an unknown shape is shown raw rather than left out. */
export const fullTextOf = ({ text, annexes }: LegalDocumentVersion): string =>
  [text, ...annexes.map(annexText)].join('\n\n');

function annexText(annex: unknown): string {
  if (isText(annex)) return annex;
  if (isRecord(annex) && isText(annex.text))
    return [annex.title, annex.text].filter(isText).join('\n');
  return JSON.stringify(annex, null, 2);
}
