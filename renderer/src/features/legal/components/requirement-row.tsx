/*
 * Draws one legal requirement as a row with its state, a button to read the text and, for an
 * accepted health permission, a button to withdraw it. An opened row shows the full text and,
 * where a decision is due, the form to accept it. The row keeps nothing but whether its question
 * is open; the open document, the signature and the running request belong to the shared
 * decisions, so they are common to all rows.
 */
import type { LegalDocumentVersion, LegalRequirement, LegalStatus } from '@shared/legal/legal';
import { joinFacts } from '@shared/text/join-facts';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsRow } from '@/components/settings-group';
import { Button, ConfirmDialog, Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import type { LegalDecisions } from '../hooks/use-legal-decisions';
import { legalLabel } from '../lib/legal-label';
import { fullTextOf, isSigned, withdrawalSteps } from '../lib/legal-rules';

/**
 * The limit for the typed name of a company's representative, in characters.
 */
const MAX_NAME_LENGTH = 200;

interface RequirementRowProps {
  requirement: LegalRequirement;
  status: LegalStatus;
  decisions: LegalDecisions;
}

export function RequirementRow({ requirement, status, decisions }: RequirementRowProps) {
  const { t } = useTranslation();
  const { kind, scope, document, acceptance } = requirement;
  const isPermission = kind === 'health_consent';
  const isAccepted = requirement.status === 'accepted';
  // The steps of a withdrawal that has not finished. Documents other than health permissions have
  // none.
  const underWay = isPermission ? withdrawalSteps(status, scope) : [];
  // One id is shared by the rows, so opening a document closes the one that was open. A
  // requirement without a document can never be open.
  const isOpen = document !== null && document.id === decisions.openId;
  // Until the server has confirmed the withdrawal, it still says "accepted".
  const isLeaving = isAccepted && underWay.includes('localWithdrawal');
  // False while a withdrawal waits for the server, so that the row does not say "Accepted" next to
  // the note about the withdrawal. A privacy notice shows its hint whatever its status, and a
  // missing document overrides the status with "unavailable".
  const state =
    !isLeaving &&
    (document && kind === 'privacy'
      ? t('legal.privacyHint')
      : t(`legal.status.${document ? requirement.status : 'unavailable'}`));
  const label = legalLabel(t, requirement);
  const [isAsking, setAsking] = useState(false);
  // The form needs three things: a kind other than the privacy notice, a requirement not yet
  // accepted, and no withdrawal under way. A withdrawn permission therefore gets the form back
  // once its erasure has ended. The withdraw button also needs the acceptance, since its id is
  // what gets withdrawn.
  return (
    <li aria-label={label} className="py-1">
      <SettingsRow
        label={label}
        description={joinFacts(state, ...underWay.map((step) => t(`legal.${step}`)))}
      >
        <div className="flex gap-2">
          {isPermission && isAccepted && !isLeaving && acceptance && (
            <>
              <Button
                size="sm"
                variant="ghost"
                disabled={decisions.isBusy}
                onClick={() => setAsking(true)}
              >
                {t('legal.withdraw')}
              </Button>
              <ConfirmDialog
                open={isAsking}
                title={t('legal.withdrawQuestion', { label })}
                message={t('legal.withdrawContract')}
                confirmLabel={t('legal.withdraw')}
                onConfirm={() => {
                  // The question closes before the request starts. Progress and failure then show
                  // outside it, through the disabled button and the alert above the list.
                  setAsking(false);
                  decisions.withdraw(acceptance.id, scope);
                }}
                onCancel={() => setAsking(false)}
              />
            </>
          )}
          {document && (
            <Button
              size="sm"
              variant="secondary"
              aria-expanded={isOpen}
              onClick={() => decisions.show(isOpen ? undefined : document.id)}
            >
              {t(isOpen ? 'common.close' : 'legal.read')}
            </Button>
          )}
        </div>
      </SettingsRow>
      {isOpen && (
        <div className="grid gap-3 pt-2 pb-3">
          <article
            aria-label={document.title}
            className="select-text whitespace-break-spaces break-words text-sm"
          >
            {isPermission && <h3 className="mb-2 font-semibold">{document.title}</h3>}
            {fullTextOf(document)}
          </article>
          {isPermission && <p className="text-foreground-muted">{t('legal.withdrawContract')}</p>}
          {kind !== 'privacy' && !isAccepted && underWay.length === 0 && (
            <AcceptanceForm document={document} decisions={decisions} />
          )}
        </div>
      )}
    </li>
  );
}

/**
 * Collects what the document requires before it can be accepted: its declaration, and for a
 * company document also the authority and the name of the signer. The button stays disabled until
 * the signature is complete for this very document.
 */
function AcceptanceForm({
  document,
  decisions,
}: {
  document: LegalDocumentVersion;
  decisions: LegalDecisions;
}) {
  const { t } = useTranslation();
  // Kept outside the form, so the entries survive a failed attempt and can be sent again.
  const { signature, sign } = decisions;
  return (
    <>
      <Checkbox
        label={document.declaration}
        checked={signature.isDeclared}
        onChange={({ target }) => sign({ isDeclared: target.checked })}
      />
      {document.company_id && (
        <>
          <Checkbox
            label={t('legal.authority')}
            checked={signature.hasAuthority}
            onChange={({ target }) => sign({ hasAuthority: target.checked })}
          />
          <Input
            label={t('legal.name')}
            maxLength={MAX_NAME_LENGTH}
            value={signature.name}
            onChange={({ target }) => sign({ name: target.value })}
          />
        </>
      )}
      <Button
        className="justify-self-end"
        disabled={!isSigned(document, signature)}
        loading={decisions.isBusy}
        onClick={() => decisions.accept(document)}
      >
        {t(document.kind === 'health_consent' ? 'legal.consent' : 'legal.accept')}
      </Button>
    </>
  );
}
