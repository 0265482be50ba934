/*
 * Draws the line above a week's sessions: its number, its date if there is a schedule, its name,
 * the deload mark, the list actions and some hints. It keeps no state; name and deload go up as a
 * part of the week, while moving or removing the week changes the list of its block and goes up
 * through onChangeBlock.
 */
import { present } from '@shared/core/present';
import type { ExpandedWeek } from '@shared/programs/expanded-weeks';
import type { StudioBlock, StudioWeek } from '@shared/programs/studio-source';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { formatCalendarDate } from '@/lib/format';
import type { ProgramSchedule } from '../hooks/use-program-schedule';
import { ListActions } from './list-actions';

interface WeekHeadProps {
  /**
   * The week must be the very object in its block's list, since its index is looked up by
   * identity.
   */
  shown: ExpandedWeek;
  schedule: ProgramSchedule | undefined;
  onChange: (part: Partial<StudioWeek>) => void;
  onDuplicate: (week: StudioWeek) => void;
  onChangeBlock: (part: Partial<StudioBlock>) => void;
}

export function WeekHead({
  shown: { number, week, block },
  schedule,
  onChange,
  onDuplicate,
  onChangeBlock,
}: WeekHeadProps) {
  const { t } = useTranslation();
  // A hint shows only where it applies. A block with repeat 3 says so, because an edit here
  // changes the week in all three runs; with repeat 1 there is nothing to tell.
  const hints = present([
    schedule?.hasPast(number) ? t('programStudio.pastStays') : null,
    week.deload ? t('programStudio.deloadHint') : null,
    block.repeat > 1 ? t('programStudio.repeatsHint', { times: block.repeat }) : null,
  ]);
  // An unticked deload is stored as undefined and not as false, so the week is again like one that
  // was never marked. The hints serve as their own keys, which works as their texts differ.
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 border-hairline border-t pt-4">
      <h3 className="figures shrink-0 font-semibold">{t('programStudio.week', { number })}</h3>
      {schedule && (
        <span className="figures text-foreground-muted">
          {formatCalendarDate(schedule.startOf(number))}
        </span>
      )}
      <div className="w-52 shrink-0">
        <Input
          // A field of its own: what is typed for two weeks is undone in two steps.
          key={number}
          aria-label={t('programStudio.weekName')}
          placeholder={t('programStudio.weekName')}
          value={week.name}
          onChange={({ target }) => onChange({ name: target.value })}
        />
      </div>
      <Checkbox
        label={t('programStudio.deload')}
        checked={week.deload ?? false}
        onChange={({ target }) => onChange({ deload: target.checked || undefined })}
      />
      <div className="ml-auto">
        <ListActions
          kind="week"
          list={block.weeks}
          index={block.weeks.indexOf(week)}
          onDuplicate={onDuplicate}
          onChange={(weeks) => onChangeBlock({ weeks })}
        />
      </div>
      {hints.map((hint) => (
        <p key={hint} className="basis-full text-2xs text-foreground-subtle">
          {hint}
        </p>
      ))}
    </div>
  );
}
