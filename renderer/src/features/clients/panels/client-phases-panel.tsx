/*
 * Shows a client's training phases, grouped into active, upcoming and past, with the program
 * library below them. The phases arrive already sorted into buckets from their hook, and the
 * timeline draws a section for each bucket that has content. The state for adding and editing
 * lives in the usePhaseEditing hook, whose result is handed on whole to both forms. The edit form
 * stands above the sections, apart from the card of its phase.
 */
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PanelProps } from '@/features/contribution';
import { PhaseExpiryNotice } from '@/features/habits/components/phase-expiry-notice';
import { useDeletePhase } from '@/features/phases/hooks/use-phase-writes';
import { usePhasesForUser } from '@/features/phases/hooks/use-phases';
import { ClientProgramStudioAction } from '@/features/programs/components/client-program-studio-action';
import { ProgramLibraryPanel } from '@/features/programs/components/program-library-panel';
import { useClientDay } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { EditPhaseInline } from '../components/phases/edit-phase-inline';
import { NewPhase } from '../components/phases/new-phase';
import { PhaseCard } from '../components/phases/phase-card';
import { usePhaseEditing } from '../hooks/use-phase-editing';

/**
 * The order here is the order on screen. Each name serves both as a key of buckets and as the last
 * part of a translation key, which is why as const is needed to keep the literal types; the second
 * entry colours the dot beside the heading.
 */
const SECTIONS = [
  ['active', 'bg-accent'],
  ['upcoming', 'bg-info'],
  ['past', 'bg-edge'],
] as const;

/**
 * The key remounts both children when the client changes, so an open form or draft cannot carry
 * over to the next client.
 */
export const ClientPhasesPanel = ({ clientId }: PanelProps) => (
  <div key={clientId} className="flex flex-col gap-8">
    <PhaseTimeline clientId={clientId} />
    <ProgramLibraryPanel clientId={clientId} />
  </div>
);

function PhaseTimeline({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  // Passed to the new-phase form and to the cards, so that they all reckon from the same day, the
  // client's.
  const { today } = useClientDay(clientId);
  const { phases, buckets, isLoading, error, refetch } = usePhasesForUser(clientId);
  const editing = usePhaseEditing(clientId);
  // The two are guarded separately: isAdding disables the add button, while edited takes the edit
  // action from every card. Without the latter, choosing another phase would replace the one being
  // edited.
  const { edited, isAdding } = editing;
  const { deletePhase } = useDeletePhase();

  // The edit form counts as unavailable when the phase is no longer in the list, and also after a
  // load error, when the list cannot confirm that it still exists. The empty text needs a finished
  // load without error and no open form for a new phase. Sections without phases are left out with
  // their heading: one active, no upcoming and two past phases give two sections.
  return (
    <div className="flex max-w-160 flex-col gap-4">
      <PhaseExpiryNotice clientId={clientId} variant="inline" />
      <div className="flex justify-end gap-2">
        <ClientProgramStudioAction clientId={clientId} />
        <Button
          variant="secondary"
          size="sm"
          disabled={isAdding}
          onClick={() => editing.setAdding(true)}
        >
          <UIcon name="plus" size={14} />
          {t('clients.phases.newPhase')}
        </Button>
      </div>
      {isAdding && <NewPhase today={today} editing={editing} />}
      {/* Outside the sections: the draft survives when its phase moves or disappears. */}
      {edited && (
        <EditPhaseInline
          phase={edited}
          editing={editing}
          unavailable={error !== null || !phases.some(({ id }) => id === edited.id)}
        />
      )}
      {isLoading && <LoadingState />}
      {error && (
        <ErrorState
          variant="compact"
          title={t('clients.phases.loadError')}
          error={error}
          onRetry={refetch}
        />
      )}
      {!isLoading && !error && !isAdding && phases.length === 0 && (
        <EmptyState
          icon="calendar-clock"
          title={t('clients.phases.empty')}
          description={t('clients.phases.emptyHint')}
        />
      )}
      {SECTIONS.filter(([name]) => buckets[name].length > 0).map(([name, tone]) => (
        <section key={name} className="flex flex-col gap-2">
          <h3 className="flex items-center gap-2 text-2xs text-foreground-muted uppercase">
            <span className={cn('size-1.5 rounded-full', tone)} />
            {t(`clients.phases.section.${name}`)}
          </h3>
          {buckets[name].map((phase) => (
            <PhaseCard
              key={phase.id}
              phase={phase}
              today={today}
              onEdit={edited ? undefined : () => editing.setEdited(phase)}
              onDelete={() => deletePhase(phase.id)}
            />
          ))}
        </section>
      ))}
    </div>
  );
}
