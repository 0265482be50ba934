/*
 * Draws one client plan as a row that unfolds into its editor, and carries out what the row
 * offers: changing period and phase, opening the editor in a tab, and deleting. Whether the row is
 * open or hidden is decided outside and arrives in `state`; the row keeps just the flag for the
 * delete dialog. Pending editor input is flushed before the plan moves to a tab or is deleted, so
 * that order must be kept.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { LibraryDescription } from '@/components/library/library-description';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { PhaseBindingRow } from '@/features/phases/components/phase-binding-row';
import { useAction } from '@/hooks/use-action';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { tabStops } from '@/lib/input/tab-stops';
import type { TabRequest } from '@/lib/tabs/tab';
import { openTab } from '@/stores/layout-store';
import type { PlanRowState } from '../hooks/use-client-plans';
import { PLAN_KINDS, type PlanKind } from '../lib/plan-kinds';
import type { PlanListEntry } from '../lib/plan-list';
import { PlanPeriodStatus } from './client-plan-list';
import { DeletePlanDialog } from './delete-plan-dialog';
import { PlanNameToggle } from './plan-name-toggle';
import { PlanPeriodFields } from './plan-period-fields';

/**
 * Names the fields to change: an absent key leaves a field alone, while null clears it. The keys
 * are in snake case, unlike those of the plan itself.
 */
export interface PlanChange {
  readonly start_date?: string | null;
  readonly end_date?: string | null;
  readonly phase_id?: string | null;
}

interface ClientPlanRowProps {
  kind: PlanKind;
  clientId: string;
  plan: PlanListEntry & {
    readonly startDate: string | null;
    readonly endDate: string | null;
    readonly phaseId: string | null;
  };
  state: PlanRowState;
  /** The plan's editor in a tab of its own. */
  tab: TabRequest;
  /**
   * `badges`, `actions` and `notice` show whether the row is folded or not; `settings` and
   * `summary` take turns.
   */
  badges?: ReactNode;
  actions?: ReactNode;
  /** What the folded row tells of the plan. */
  summary: ReactNode;
  /** What the unfolded row offers above the editor. */
  settings?: ReactNode;
  notice?: ReactNode;
  editor: ReactNode;
  onSave: (change: PlanChange) => Promise<unknown>;
  onDelete: () => Promise<unknown>;
}

/** One plan of a client: its period and state, and the editor that unfolds below. */
export function ClientPlanRow({
  kind,
  clientId,
  plan,
  state: { status, isHidden, isOpen, onToggle },
  tab,
  badges,
  actions,
  summary,
  settings,
  notice,
  editor,
  onSave,
  onDelete,
}: ClientPlanRowProps) {
  const { t } = useTranslation();
  const { table, family } = PLAN_KINDS[kind];
  const { canEdit, canDelete } = useTablePermission(table);
  // The client's day, not necessarily that of the user's computer, decides whether an end date is
  // over.
  const { today } = useClientDay(clientId);
  // One action runner serves both the tab button and the deletion, so `isBusy` can come from
  // either.
  const { run, isBusy } = useAction();
  const [isDeleting, setDeleting] = useState(false);
  const { id, name, description, startDate, endDate, phaseId } = plan;
  const row = useRef<HTMLElement>(null);
  // A plan that is switched off leaves the overview; its button must not take the focus along.
  useLayoutEffect(() => {
    // The hidden row stays in the DOM. This runs after React has updated it but before the browser
    // paints, while the focused element can still be found inside. The focus then moves to the
    // first tab stop of the surrounding panel; a focus outside this row is left alone.
    const panel = row.current?.closest('[data-client-panel]');
    if (isHidden && panel && row.current?.contains(document.activeElement))
      tabStops(panel)[0]?.focus();
  }, [isHidden]);

  // Saves first, so a rejected save gives no warning. Dates compare as text in year-month-day
  // order: with today at 2026-09-15, an end of 2026-09-14 warns and 2026-09-15 doesn't. A change
  // without an end, or one that clears it, falls back to today, which is not before itself.
  async function savePeriod(change: PlanChange): Promise<void> {
    await onSave(change);
    const list = t(`clients.planList.all${family}`);
    // Its row has just left the overview, maybe for a slip in the date.
    if ((change.end_date || today) < today)
      toast.warning(t('clients.planList.notRunningHelp', { name, list }));
  }

  // Unlike the deletion, a failed flush stops here: the row stays unfolded and no tab opens, so
  // the unsaved input remains in view.
  async function openInTab(): Promise<void> {
    await flushPendingEditorWrite(id);
    if (isOpen) onToggle();
    openTab(tab);
  }

  async function remove(): Promise<void> {
    // Or the editor would try to save into the deleted row as it closes.
    await flushPendingEditorWrite(id).catch(() => {});
    // The dialog closes whether the deletion worked or not, and a failure still reaches `run`.
    await onDelete().finally(() => setDeleting(false));
  }

  // Folding sets `hidden` on the editor's wrapper. The phase can be changed when the row is open
  // and the user may edit; it goes straight to `onSave`, past the check for a past end. The
  // earliest end is `listStartDate` where the plan has one, otherwise its start date.
  return (
    <section
      ref={row}
      aria-label={name}
      hidden={isHidden}
      data-client-plan-id={id}
      className="rounded-card border border-hairline"
    >
      <div className="flex flex-wrap items-center gap-2 px-3 pt-2">
        <LibraryDescription description={description} className="min-w-0">
          <PlanNameToggle
            name={name}
            hasTooltip={!description}
            isOpen={isOpen}
            onToggle={onToggle}
          />
        </LibraryDescription>
        {badges}
        <PlanPeriodStatus status={status} />
        <div className="ml-auto flex shrink-0 items-center gap-1">
          {actions}
          <GlyphButton
            icon="external-link"
            label={t('clients.planList.openInTab')}
            onClick={() => run(openInTab)}
          />
          {canDelete && (
            <RemoveButton
              icon="trash"
              label={t('clients.planList.delete')}
              onClick={() => setDeleting(true)}
            />
          )}
        </div>
      </div>
      <div className="flex flex-col gap-1 pr-3 pb-3 pl-8.5">
        <PlanPeriodFields
          kind={kind}
          startDate={startDate}
          endDate={endDate}
          earliestEnd={plan.listStartDate ?? startDate}
          disabled={!canEdit}
          onSave={savePeriod}
        />
        {isOpen && canEdit && (
          <PhaseBindingRow
            ownerProfileId={clientId}
            value={phaseId}
            label={t('clients.planList.phase')}
            onSave={(phase_id) => onSave({ phase_id })}
          />
        )}
        {isOpen ? settings : summary}
        {notice}
      </div>
      <FirstVisitPanel active={isOpen}>
        {() => (
          <div hidden={!isOpen} className="border-hairline border-t">
            {editor}
          </div>
        )}
      </FirstVisitPanel>
      {isDeleting && (
        <DeletePlanDialog
          kind={kind}
          clientId={clientId}
          plan={plan}
          loading={isBusy}
          onCancel={() => setDeleting(false)}
          onConfirm={() => run(remove)}
        />
      )}
    </section>
  );
}
