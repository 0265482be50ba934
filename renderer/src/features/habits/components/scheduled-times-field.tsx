import { formatTimeOfDay } from '@shared/days/time-of-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input, UIcon } from '@/components/ui';
import { pressedOnce, RemoveButton } from '@/components/ui/remove-button';

interface ScheduledTimesFieldProps {
  value: readonly string[];
  onChange: (times: string[]) => void;
  /** For an editor that saves as it goes. */
  onCommit?: () => void;
  /** What the times are for. */
  caption?: string | undefined;
  /** Those of a habit's reminders, unless given. */
  texts?: { none: string; time(number: number): string; add: string; remove: string };
}

/** The next free hour after the last time. One that is listed already would be stored only once. */
const freeTime = (times: readonly string[]): string =>
  Array.from({ length: 24 }, (_, step) =>
    formatTimeOfDay({
      hour: (Number.parseInt(times.at(-1) || '8', 10) + 1 + step) % 24,
      minute: 0,
    }),
  ).find((time) => !times.includes(time)) ?? '';

/** Times are sorted where they are stored, and never here: none moves under the typing. */
export function ScheduledTimesField({
  value,
  onChange,
  onCommit,
  caption,
  texts,
}: ScheduledTimesFieldProps) {
  const { t } = useTranslation();
  const [added, setAdded] = useState<number>();
  function commit(times: string[]): void {
    onChange(times);
    onCommit?.();
  }
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <p className="w-full text-foreground-muted empty:hidden">
        {value.length > 0 ? caption : (texts?.none ?? t('habits.editor.noReminderTimes'))}
      </p>
      {value.map((time, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the time changes while it is typed
        <div key={index} className="flex items-center gap-1">
          <Input
            type="time"
            autoFocus={index === added}
            aria-label={
              texts?.time(index + 1) ?? t('habits.editor.reminderTime', { number: index + 1 })
            }
            value={time}
            // Half a time reads as none, which would take the stored one off the list.
            onChange={({ target }) =>
              target.validity.badInput || onChange(value.with(index, target.value))
            }
          />
          <RemoveButton
            type="button"
            icon="trash"
            label={texts?.remove ?? t('common.remove')}
            // With the focus on it, Enter would remove the next time as well, instead of saving.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => commit(value.toSpliced(index, 1))}
          />
        </div>
      ))}
      <Button
        ref={pressedOnce}
        type="button"
        variant="secondary"
        onClick={() => {
          setAdded(value.length);
          commit([...value, freeTime(value)]);
        }}
      >
        <UIcon name="plus" size={14} />
        {texts?.add ?? t('habits.editor.addReminderTime')}
      </Button>
    </div>
  );
}
