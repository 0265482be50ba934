import { useTranslation } from 'react-i18next';
import { Button } from '../button';
import { DateTimeInput } from './date-time-input';
import { EditorSection } from './editor-section';

interface TimeOfDayProps {
  value: string | null | undefined;
  onChange: (time: string | null) => void;
}

export function TimeOfDay({ value, onChange }: TimeOfDayProps) {
  const { t } = useTranslation();
  return (
    <EditorSection title={t('rrule.timeOfDay')}>
      <div className="flex items-center gap-2">
        <DateTimeInput
          type="time"
          aria-label={t('rrule.timeOfDay')}
          value={value}
          onChange={onChange}
          className="figures w-auto"
        />
        <Button type="button" variant="ghost" onClick={() => onChange(null)}>
          {t('rrule.clear')}
        </Button>
      </div>
    </EditorSection>
  );
}
