/*
 * Tells the user what an edit affects, as a badge with its hint beside it or, when compact, in a
 * tooltip. As a side effect it keeps the title of the surrounding editor tab in step with the
 * saved name.
 */
import { useContext, useEffect, useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui/badge';
import { Tooltip } from '@/components/ui/tooltip';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import type { PlanEditorMode } from '@/hooks/use-editor-tab-title';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import type { TabType } from '@/lib/tabs/tab-types';
import { useLayoutStore } from '@/stores/layout-store';

/**
 * `undefined` is in the element type so that `has` accepts the type of a tab that is no longer in
 * the store.
 */
const PLAN_EDITOR_TABS: ReadonlySet<TabType | undefined> = new Set([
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
  /**
   * Leaves the badge alone in view and moves the hint into a tooltip.
   */
  compact?: boolean;
}

/** Says whether the edits change a template or one client's plan. */
export function PlanEditorContext({ mode, name, compact = false }: PlanEditorContextProps) {
  const { t } = useTranslation();
  const tabId = useContext(EditorTabContext);
  // Reads the store with getState and doesn't subscribe, so a title set here causes no render of
  // this component and the effect runs again just for a new tab or name.
  useEffect(() => {
    const { tabs, setTabTitle } = useLayoutStore.getState();
    // Outside a tab, or in one of another type, there is no title to set. A blank name leaves the
    // old title standing, while " Legs " becomes "Legs".
    if (tabId === null || !name.trim() || !PLAN_EDITOR_TABS.has(tabs[tabId]?.type)) return;
    setTabTitle(tabId, name.trim());
  }, [tabId, name]);

  // Any mode but 'template' counts as a client's plan. The result is also the stem of both keys,
  // for instance `clientPlan` and `clientPlanHint`.
  const kind = mode === 'template' ? 'template' : 'clientPlan';
  const label = t(`editorContext.${kind}`);
  const hint = t(`editorContext.${kind}Hint`);
  if (compact) return <HintedBadge label={label} hint={hint} />;
  return (
    <p className="flex items-center gap-2 text-2xs text-foreground-muted">
      <Badge>{label}</Badge>
      {hint}
    </p>
  );
}

/**
 * A real button though it has no click action, so that the hint can be reached by keyboard. The
 * description is tied to it just while the tooltip exists, as the id would otherwise point at
 * nothing.
 */
function HintedBadge({ label, hint }: { label: string; hint: string }) {
  const id = useId();
  const badgeRef = useRef<HTMLButtonElement>(null);
  // Pointer and focus share this one flag, so whichever event came last decides.
  const [isOpen, setOpen] = useState(false);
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
