/*
 * Edits a time that the caller holds, with a button beside it that reports null to clear it.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '../button';
import { DateTimeInput } from '../date-time-input';

interface TimeOfDayProps {
  /**
   * Null, undefined and an empty text all count as no time and hide the button.
   */
  value: string | null | undefined;
  onChange: (time: string | null) => void;
}

export function TimeOfDay({ value, onChange }: TimeOfDayProps) {
  const { t } = useTranslation();
  return (
    <div className="flex items-end gap-2">
      <DateTimeInput
        type="time"
        label={t('rrule.timeOfDay')}
        value={value}
        onChange={onChange}
        className="figures w-auto"
      />
      {value && (
        <Button type="button" variant="ghost" onClick={() => onChange(null)}>
          {t('rrule.clear')}
        </Button>
      )}
    </div>
  );
}
