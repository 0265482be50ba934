/*
 * Renders the legal section of the settings for the signed-in user. The chosen view and the
 * language form a scope, and one hook per scope loads the status and holds the decisions that the
 * rows trigger. A change of scope remounts that part through its key, which drops the open
 * document, the signature and the remembered request ids. The loaded requirements are then split
 * into documents, permissions in use and permissions not in use, with the history of receipts
 * below.
 */
import type { LegalRequirement, LegalStatus } from '@shared/legal/legal';
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { Accordion, AccordionItem, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { Segments } from '@/components/ui/segments';
import { useAuthStore } from '@/stores/auth-store';
import { type LegalDecisions, useLegalDecisions } from '../hooks/use-legal-decisions';
import type { LegalScope } from '../lib/legal-rules';
import { LegalHistory } from './legal-history';
import { RequirementRow } from './requirement-row';

const VIEWS = ['personal', 'company'] as const;

/** The user's legal documents and health permissions; for a representative also the company's. */
export function LegalCenter() {
  const { t, i18n } = useTranslation();
  const { userId, companyId, role } = useAuthStore();
  const [view, setView] = useState<(typeof VIEWS)[number]>('personal');
  // Stands after the hooks, because React needs them to run in the same order on each render.
  if (!userId) return null;
  // Needs both a company and a management role; otherwise the switch is hidden and the scope stays
  // personal.
  const mayRepresent = Boolean(companyId) && isManagementRole(role);
  // A new object on each render, which is why the key below is its JSON text: equal contents give
  // an equal key and no remount. The locale is reduced to two values, so "de-AT" becomes "de" and
  // "fr" becomes "en".
  const scope: LegalScope = {
    userId,
    companyId: mayRepresent && view === 'company' ? companyId : undefined,
    locale: i18n.language.startsWith('de') ? 'de' : 'en',
  };
  return (
    <SettingsGroup title={t('legal.title')}>
      {mayRepresent && (
        <Segments
          aria-label={t('legal.title')}
          className="my-2"
          options={VIEWS.map((value) => ({ value, label: t(`legal.${value}`) }))}
          value={view}
          onChange={setView}
        />
      )}
      <LegalContent key={JSON.stringify(scope)} scope={scope} />
    </SettingsGroup>
  );
}

function LegalContent({ scope }: { scope: LegalScope }) {
  const { t } = useTranslation();
  const decisions = useLegalDecisions(scope);
  const { data, error, refetch } = decisions.status;
  // Data is tested before the error, so a failed refresh leaves the last known status on screen
  // instead of replacing it. The error view is for a first load that failed.
  if (data) return <Requirements scope={scope} status={data} decisions={decisions} />;
  if (!error) return <LoadingState />;
  return (
    <ErrorState variant="compact" message={t('legal.unavailable')} onRetry={() => void refetch()} />
  );
}

interface RequirementsProps {
  scope: LegalScope;
  status: LegalStatus;
  decisions: LegalDecisions;
}

function Requirements({ scope, status, decisions }: RequirementsProps) {
  const { t } = useTranslation();
  // Contracts and notices are listed openly; health permissions go into the accordion.
  const documents = status.requirements.filter(({ kind }) => kind !== 'health_consent');
  const permissions = status.requirements.filter(({ kind }) => kind === 'health_consent');
  // A withdrawn permission stays in view: its erasure may still be running.
  const inUse = permissions.filter(
    (each) => each.status === 'accepted' || each.status === 'withdrawn',
  );
  // Whatever is not in use, such as a pending permission. Comparing by identity works because both
  // lists hold the same objects.
  const unused = permissions.filter((each) => !inUse.includes(each));
  // Kind and scope together identify a row. A permission that is accepted moves from one list to
  // the other and is mounted anew, but it stays open, since the open document is kept in the
  // decisions and not in the row.
  const list = (requirements: readonly LegalRequirement[]) => (
    <ul className="divide-y divide-hairline">
      {requirements.map((requirement) => (
        <RequirementRow
          key={`${requirement.kind} ${requirement.scope}`}
          requirement={requirement}
          status={status}
          decisions={decisions}
        />
      ))}
    </ul>
  );
  // The conflict text adds to the general failure text and does not replace it. An empty list of
  // requirements is reported as unavailable, not as nothing to do.
  return (
    <>
      {decisions.hasFailed && (
        <div role="alert" className="py-2 text-danger-ink">
          <p>{t('legal.error')}</p>
          {decisions.hasConflict && <p>{t('legal.conflict')}</p>}
        </div>
      )}
      {status.requirements.length === 0 && (
        <p className="py-2 text-foreground-muted">{t('legal.unavailable')}</p>
      )}
      {list(documents)}
      <Accordion className="mt-3">
        {inUse.length > 0 && (
          <AccordionItem id="permissions" title={t('legal.permissions')} defaultOpen>
            {list(inUse)}
          </AccordionItem>
        )}
        {unused.length > 0 && (
          <AccordionItem id="other-permissions" title={t('legal.otherPermissions')}>
            {list(unused)}
          </AccordionItem>
        )}
        <AccordionItem id="history" title={t('legal.history')}>
          <LegalHistory scope={scope} />
        </AccordionItem>
      </Accordion>
    </>
  );
}
