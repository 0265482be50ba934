/*
 * Puts together the editor of a nutrition plan or template: header, day tabs, targets, meals and
 * notes. The draft comes in as a prop, and changes leave through `editor.edit` as functions of the
 * earlier draft. Meals and day targets pass through `editDay`, which applies them to the day on
 * show; notes and day templates go through `set` to the draft as a whole. The chosen day is the
 * one piece of state here, and its key also ties the parts below to that day.
 */
import { laterDay } from '@shared/days/civil-day';
import { memo, useCallback, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EditorNotice } from '@/components/layout/editor-notice';
import { Textarea } from '@/components/ui';
import { useAiChatViewDetails } from '@/features/ai/hooks/use-ai-chat-view-details';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import type { Id } from '@/lib/query/keys/key';
import type { NutritionDraftEditor } from '../../hooks/use-nutrition-draft';
import {
  type DayContent,
  draftDayOn,
  editDraftDay,
  type NutritionDraft,
} from '../../lib/editor-draft';
import type { MealsChange } from '../../lib/meal-slots';
import { DailyTargets } from './daily-targets';
import { DayTabs } from './day-tabs';
import { DayTemplatesEditor } from './day-templates-editor';
import { EditorHeader } from './editor-header';
import { MealSlotEditor } from './meal-slot-editor';
import { MicronutrientTargetsEditor } from './micronutrient-targets-editor';

interface NutritionEditorProps {
  editor: NutritionDraftEditor;
  draft: NutritionDraft;
  clientId: Id;
  contractId: Id;
  /**
   * Leaves height and scrolling to the surroundings and uses a narrower inset.
   */
  embedded: boolean;
}

export function NutritionEditor({
  editor,
  draft,
  clientId,
  contractId,
  embedded,
}: NutritionEditorProps) {
  const { t } = useTranslation();
  const { edit } = editor;
  const isPlan = draft.mode === 'plan';
  const panelId = useId();
  const { canEdit } = useTablePermission(isPlan ? 'nutrition_plans' : 'nutrition_templates');
  // Disables the whole fieldset, and is passed on to the header and the meal list for what a
  // fieldset can't switch off, such as dragging.
  const readOnly = !canEdit || editor.parentMissing;
  const { today } = useClientDay(clientId);
  const start = editor.plan?.startDate ?? null;
  // Opens on the day that applies today, or on the plan's start if that is still ahead: a plan
  // starting in three days is shown at its start. The function runs at mount alone, so later
  // changes to draft or plan don't override the user's choice.
  const [chosenKey, choose] = useState(
    () => draftDayOn(draft, laterDay(today, start ?? today), start)?.key,
  );
  // If the chosen day has left the draft, the first one takes its place. A draft without days
  // gives undefined, for which nothing is drawn further down.
  const day = draft.days.find(({ key }) => key === chosenKey) ?? draft.days[0];
  const dayKey = day?.key ?? '';
  useAiChatViewDetails(isPlan ? 'nutrition_plan' : 'nutrition_template', {
    clientId: clientId ?? undefined,
    contractId: contractId ?? undefined,
  });

  // Merges shallowly, so a field given here replaces the old one whole. It is a new function at
  // each drawing, unlike the two callbacks below.
  const set = (fields: Partial<NutritionDraft>) => edit((before) => ({ ...before, ...fields }));
  // Stays the same function while the day does, on which the memo of `DayTargets` relies. It
  // changes with `dayKey`, so that an edit reaches the day on show.
  const editDay = useCallback(
    (change: (day: DayContent) => Partial<DayContent>) =>
      edit((before) => editDraftDay(before, dayKey, change)),
    [edit, dayKey],
  );
  // Last link from a single meal to the draft: a new quantity is a function of one meal in
  // `MealFoods`, of the list in `MealRow`, of the day here, and of the draft in `editDay`.
  const editMeals = useCallback(
    (change: MealsChange) => editDay(({ meals }) => ({ meals: change(meals) })),
    [editDay],
  );

  function showDay(key: string): void {
    // A failure shows in the notice, and the draft keeps the day's edits.
    editor.flush().catch(() => {});
    // Doesn't wait for the flush. The new key remounts `DayTargets` and `MealSlotEditor`, which
    // drops their local state; otherwise an unnamed micronutrient row of one day would turn up in
    // the next.
    choose(key);
  }

  // Must stay below the hooks, which React needs to run in the same order at each drawing, with or
  // without a day.
  if (!day) return null;
  const inset = embedded ? 'px-4' : 'px-6';
  // From 1000px of container width each column scrolls by itself; below that the panel around them
  // scrolls as one. Embedded, neither does.
  const column = embedded ? inset : 'gutter pr-4 pl-6 @min-[1000px]:overflow-y-auto';
  return (
    <div className={cn('@container flex flex-col', !embedded && 'h-full')}>
      <div className={cn('border-hairline border-b', inset)}>
        <EditorHeader
          editor={editor}
          draft={draft}
          clientId={clientId}
          readOnly={readOnly}
          onChange={set}
        />
        {draft.days.length > 1 && (
          <DayTabs days={draft.days} value={dayKey} panelId={panelId} onChange={showDay} />
        )}
      </div>
      <EditorNotice editor={editor} />
      <div
        id={panelId}
        className={cn('min-h-0 flex-1', !embedded && '@max-[1000px]:overflow-y-auto')}
      >
        <fieldset
          disabled={readOnly}
          // The targets first, which are changed most: with the keys they would lie behind all meals.
          className="flex @min-[1000px]:h-full min-w-0 @min-[1000px]:flex-row-reverse flex-col-reverse"
        >
          <div
            className={cn(
              'relative flex @min-[1000px]:w-80 @min-[1060px]:w-91 max-w-160 shrink-0 flex-col divide-y divide-hairline border-hairline @min-[1000px]:border-l',
              column,
            )}
          >
            <DayTargets key={dayKey} clientId={clientId} macros={day.macros} onEdit={editDay} />
            <DayTemplatesEditor
              templates={draft.dayTemplates}
              onChange={(dayTemplates) => set({ dayTemplates })}
            />
          </div>
          <div className={cn('relative flex min-w-0 flex-1 flex-col gap-4 py-3', column)}>
            <MealSlotEditor
              key={dayKey}
              meals={day.meals}
              contractId={contractId}
              unavailable={readOnly}
              onChange={editMeals}
            />
            <Textarea
              label={t('common.notes')}
              value={draft.notes}
              onChange={({ target }) => set({ notes: target.value })}
            />
          </div>
        </fieldset>
      </div>
    </div>
  );
}

interface DayTargetsProps {
  clientId: Id;
  macros: DayContent['macros'];
  /**
   * Micronutrients are merged into the macros the day has at that moment, so they can't undo a
   * target changed just before. `DailyTargets` hands over the macros whole, so its value must
   * carry the micronutrients along.
   */
  onEdit: (change: (day: DayContent) => Partial<DayContent>) => void;
}

/** Not drawn again by a keystroke in a meal. */
const DayTargets = memo(({ clientId, macros, onEdit }: DayTargetsProps) => (
  <>
    <DailyTargets
      clientId={clientId}
      macros={macros}
      onChange={(next) => onEdit(() => ({ macros: next }))}
    />
    <MicronutrientTargetsEditor
      targets={macros.micronutrients}
      onChange={(micronutrients) =>
        onEdit((day) => ({ macros: { ...day.macros, micronutrients } }))
      }
    />
  </>
));
