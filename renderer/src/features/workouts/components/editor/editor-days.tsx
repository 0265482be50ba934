/*
 * Shows the days of a workout as a strip of tabs and edits the chosen one in the panel below. The
 * choice itself belongs to the caller: a click on a tab or a newly added day only calls choose,
 * and the day comes back through chosen. Without a day, a notice takes the place of both strip and
 * panel.
 */
import type { TemplateDayData } from '@shared/training/template-data';
import { useId } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, NoticeState, UIcon } from '@/components/ui';
import { TabStrip } from '@/components/ui/tabs';
import { dayLabels } from '@/features/plans/lib/workout-days';
import { cn } from '@/lib/cn';
import type { ChosenDay } from '../../hooks/use-chosen-day';
import { DayEditor } from './day-editor';
import { useEditorScope } from './editor-scope';

interface EditorDaysProps {
  days: readonly TemplateDayData[];
  chosen: ChosenDay;
  /**
   * Decides the panel's side padding: a fixed one in a tab of its own, else the shared inset.
   */
  isOwnTab: boolean;
  /** The padding that the editor's parts share. */
  inset: string;
}

/** The days of a week as tabs, with the chosen one below them. */
export function EditorDays({ days, chosen, isOwnTab, inset }: EditorDaysProps) {
  const { t } = useTranslation();
  const panelId = useId();
  const { operations, readOnly } = useEditorScope();
  const { day, isNew, choose } = chosen;
  const labels = dayLabels(days);
  // Used in both places below, as the primary action when there is no day yet and less prominent
  // beside the tabs. The new day is chosen by the id that addDay returns, and marked as new for
  // its editor. When read-only, this is false and draws nothing.
  const addDayButton = !readOnly && (
    <Button
      variant={day ? 'ghost' : 'primary'}
      size="sm"
      onClick={() => choose({ id: operations.addDay(), isNew: true })}
    >
      <UIcon name="plus" size={14} />
      {t('workouts.editor.addDay')}
    </Button>
  );
  if (!day)
    return (
      <NoticeState
        icon="calendar"
        title={t('workouts.editor.noDays')}
        description={t('workouts.editor.noDaysHelp')}
        action={addDayButton}
      />
    );
  // The panel has the day's id as its key, so another tab mounts a new one. State such as an open
  // delete question or the entry added last can't pass from one day to the next.
  return (
    <>
      <div
        className={cn(
          'flex shrink-0 items-end gap-4 overflow-x-auto overflow-y-hidden border-hairline border-b',
          inset,
        )}
      >
        <TabStrip
          aria-label={t('workouts.editor.days')}
          panelId={panelId}
          tabs={days.map(({ id }, index) => ({ id, label: labels[index] ?? '' }))}
          value={day.id}
          onChange={(id) => choose({ id })}
          className="border-transparent pt-2"
        />
        <span className="flex self-center">{addDayButton}</span>
      </div>
      <div
        key={day.id}
        id={panelId}
        role="tabpanel"
        aria-label={day.name}
        className={cn(
          'relative min-h-0 flex-1 @min-[1000px]:overflow-y-auto pb-6',
          isOwnTab ? 'gutter pr-4 pl-6' : inset,
        )}
      >
        <div className="max-w-rows">
          <DayEditor day={day} isNew={isNew} />
        </div>
      </div>
    </>
  );
}
