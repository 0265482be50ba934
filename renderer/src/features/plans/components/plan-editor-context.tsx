/*
 * Tells the user, in an editor's header, what the edits will affect. A template gets a badge and a
 * written hint; a plan gets a badge with a tooltip. If the editor has a tab of its own, the tab's
 * title is set too, and a plan also shows its client and its current status, since no list around
 * it says so.
 */
import { useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui/badge';
import { Tooltip } from '@/components/ui/tooltip';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { useClientDay } from '@/hooks/use-client-day';
import {
  type PlanEditorMode,
  useEditorTabTitle,
  useEditorTabType,
} from '@/hooks/use-editor-tab-title';
import type { Id } from '@/lib/query/keys/key';
import { useLookupStore } from '@/stores/lookup-store';
import { datedPlan, planListStatus, type StoredPlan } from '../lib/plan-list';
import { PlanPeriodStatus } from './client-plan-list';

/**
 * Tab types that hold nothing but an editor. The element type includes undefined so that the
 * result of useEditorTabType can be looked up as it is.
 */
const PLAN_EDITOR_TABS: ReadonlySet<string | undefined> = new Set([
  'workout-template',
  'nutrition-template',
  'nutrition-plan',
  'supplement-template',
  'supplement-plan',
]);

export interface PlanEditorContextProps {
  mode: PlanEditorMode;
  /** The saved name, which also names the editor's own tab. */
  name: string;
  /** Whose plan it is, which its own tab says. */
  clientId?: Id;
  /** As the client's list has it: it may have ended, or been replaced, since its tab was opened. */
  plan?: StoredPlan | null | undefined;
}

/** Says in an editor's header whether the edits change a template, which no client has, or a plan. */
export function PlanEditorContext({ mode, name, clientId, plan }: PlanEditorContextProps) {
  const { t } = useTranslation();
  const isOwnTab = PLAN_EDITOR_TABS.has(useEditorTabType());
  // Both values belong to the client: `timezone` goes into dating the plan and `today` into
  // judging its status, so the two must come from the same place.
  const { today, timezone } = useClientDay(clientId);
  const client = useLookupStore(({ getDisplayName }) => getDisplayName(clientId ?? ''));
  // Within another page the title is undefined, so this editor doesn't offer its name for a tab it
  // doesn't own.
  useEditorTabTitle(isOwnTab ? name : undefined, clientId);

  // Has to stay below the hooks above: React needs them called in the same order in either mode,
  // and `mode` may change between renders.
  if (mode === 'template')
    return (
      <>
        <Badge>{t('editorContext.template')}</Badge>
        <p className="order-last w-full text-2xs text-foreground-muted">
          {t('editorContext.templateHint')}
        </p>
      </>
    );
  return (
    <>
      <HintedBadge label={t('editorContext.clientPlan')} hint={t('editorContext.clientPlanHint')} />
      {isOwnTab && client && (
        <span title={client} className="max-w-60 shrink-0 truncate">
          {client}
        </span>
      )}
      {isOwnTab && plan && (
        <PlanPeriodStatus status={planListStatus(datedPlan(plan, timezone), today)} />
      )}
    </>
  );
}

/**
 * A button rather than a plain badge, so that the hint can be reached by keyboard focus as well as
 * by pointer. Leaving with either one closes it, even if the other is still there.
 */
function HintedBadge({ label, hint }: { label: string; hint: string }) {
  const id = useId();
  const badgeRef = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  // Escape closes the hint without moving the focus. `aria-describedby` is set just while the
  // tooltip exists, so it doesn't point to a missing element.
  useLayerEscape(isOpen, () => setOpen(false));
  return (
    <>
      <button
        ref={badgeRef}
        type="button"
        aria-describedby={isOpen ? id : undefined}
        onPointerEnter={() => setOpen(true)}
        onPointerLeave={() => setOpen(false)}
        onFocus={() => setOpen(true)}
        onBlur={() => setOpen(false)}
        className="flex shrink-0 rounded-full"
      >
        <Badge>{label}</Badge>
      </button>
      {isOpen && (
        <Tooltip id={id} anchorRef={badgeRef}>
          {hint}
        </Tooltip>
      )}
    </>
  );
}
