import { useTranslation } from 'react-i18next';
import { Button, Input, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { normalizeTimes } from '../lib/habit-form';

interface ScheduledTimesFieldProps {
  value: readonly string[];
  onChange: (times: string[]) => void;
  /** For an editor that saves as it goes. */
  onCommit?: (times: string[]) => void;
}

/** Times are sorted only when a field is left, so that no row moves under the typing. */
export function ScheduledTimesField({ value, onChange, onCommit }: ScheduledTimesFieldProps) {
  const { t } = useTranslation();
  function commit(times: readonly string[]): void {
    const normalized = normalizeTimes(times);
    onChange(normalized);
    onCommit?.(normalized);
  }
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      {value.length === 0 && (
        <p className="w-full text-foreground-muted">{t('habits.editor.noReminderTimes')}</p>
      )}
      {value.map((time, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the time changes while it is typed
        <div key={index} className="flex items-center gap-1">
          <Input
            type="time"
            aria-label={t('habits.editor.reminderTime', { number: index + 1 })}
            value={time}
            onChange={({ target }) => onChange(value.with(index, target.value))}
            onBlur={() => commit(value)}
          />
          <GlyphButton
            type="button"
            icon="trash"
            label={t('habits.editor.removeReminderTime')}
            // Leaving a field would sort another time under the pointer before the click lands.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => commit(value.toSpliced(index, 1))}
          />
        </div>
      ))}
      <Button type="button" variant="secondary" onClick={() => commit([...value, '09:00'])}>
        <UIcon name="plus" size={14} />
        {t('habits.editor.addReminderTime')}
      </Button>
    </div>
  );
}
