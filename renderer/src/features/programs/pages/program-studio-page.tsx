/*
 * Shows the studio as two switchable sections, a shelf of templates and a panel of assigned
 * instances, both for the chosen scope. The route parameters may give a starting context, which
 * decides the first section and the first instance. Assigning a template hands the new instance to
 * the panel and switches to it. Writes that are pending for the scope are counted in a notice
 * above both sections, which also offers to send them again.
 */
import type { StudioScope } from '@shared/programs/studio-protocol';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { Button } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import type { PageProps } from '@/features/contribution';
import { useAction } from '@/hooks/use-action';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useCompanyId } from '@/hooks/use-company-id';
import { ipc, unwrap } from '@/lib/ipc';
import { type InstanceChoice, ProgramInstancesPanel } from '../components/program-instances-panel';
import { StudioNotice } from '../components/studio-notice';
import { TemplateShelf } from '../components/template-shelf';
import { useStudioPending, useStudioRefresh } from '../hooks/use-studio-reads';
import { studioClientContext } from '../lib/studio-context';

const SCOPES = ['company', 'personal'] as const;
const SECTIONS = ['templates', 'assigned'] as const;

/**
 * The key joins the actor scope and the instance id, so a change of either mounts a new Studio.
 * Its state reads the context on mount alone and would otherwise keep the old choice. A context of
 * another company than the current one is dropped, and the page opens as if none had been given.
 */
export function ProgramStudioPage({ params }: PageProps) {
  const companyId = useCompanyId();
  const context = studioClientContext(params);
  const { instanceId } = params;
  useStudioRefresh();
  return (
    <Studio
      key={`${useActorScope()}/${instanceId}`}
      context={context?.companyId === companyId ? { ...context, instanceId } : undefined}
    />
  );
}

function Studio({ context }: { context: InstanceChoice | undefined }) {
  const { t } = useTranslation();
  const [scope, setScope] = useState<StudioScope>('company');
  const [section, setSection] = useState<(typeof SECTIONS)[number]>(
    context ? 'assigned' : 'templates',
  );
  // Starts as the context from the route and is replaced by each new assignment. The shelf still
  // gets the original context as its recipient.
  const [choice, setChoice] = useState(context);
  // Both sections stay mounted and one is hidden, so their state survives a switch between them. A
  // new scope remounts both through their keys, and a new instance id remounts the panel.
  return (
    <PageFrame
      title={t('programStudio.title')}
      actions={
        <>
          <Segments
            aria-label={t('programStudio.title')}
            value={section}
            onChange={setSection}
            options={SECTIONS.map((value) => ({
              value,
              label: t(`programStudio.section.${value}`),
            }))}
          />
          <Segments
            aria-label={t('programStudio.libraryLabel')}
            value={scope}
            onChange={setScope}
            options={SCOPES.map((value) => ({
              value,
              label: t(`programStudio.library.${value}`),
            }))}
          />
        </>
      }
    >
      <PendingWrites scope={scope} />
      <div hidden={section !== 'templates'}>
        <TemplateShelf
          key={scope}
          scope={scope}
          recipient={context}
          onAssigned={(clientId, { id, client_contract_id }) => {
            // The new instance id also changes the key of the panel, which therefore starts afresh
            // from this choice. A null contract id becomes undefined here.
            setChoice({ clientId, contractId: client_contract_id ?? undefined, instanceId: id });
            setSection('assigned');
          }}
        />
      </div>
      <div hidden={section !== 'assigned'}>
        <ProgramInstancesPanel
          key={`${scope}/${choice?.instanceId}`}
          scope={scope}
          context={choice}
          onShowTemplates={() => setSection('templates')}
        />
      </div>
    </PageFrame>
  );
}

function PendingWrites({ scope }: { scope: StudioScope }) {
  const { t } = useTranslation();
  const pending = useStudioPending(scope);
  const { run, isBusy } = useAction();
  async function retry(): Promise<void> {
    // Sends the entries one after another, in list order. If one throws, the loop ends and those
    // after it aren't tried in this run.
    for (const { id } of pending) unwrap(await ipc.programStudio.retry(scope, id));
  }
  return (
    pending.length > 0 && (
      <StudioNotice text={t('programStudio.pending', { count: pending.length })}>
        <Button variant="secondary" size="sm" loading={isBusy} onClick={() => run(retry)}>
          {t('programStudio.sendNow')}
        </Button>
      </StudioNotice>
    )
  );
}
