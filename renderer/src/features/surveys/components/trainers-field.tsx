/*
 * A staff picker in a fieldset whose legend counts the chosen ids. The selection belongs to the
 * parent, which gets the new ids through onChange.
 */
import { useTranslation } from 'react-i18next';
import { StaffPicker } from '@/features/tasks/components/staff-picker';

export function TrainersField({
  value,
  onChange,
}: {
  value: readonly string[];
  onChange: (ids: string[]) => void;
}) {
  const { t } = useTranslation();
  return (
    <fieldset className="min-w-0">
      <legend className="mb-1 font-medium">
        {t('surveys.intake.trainers', { chosen: value.length })}
      </legend>
      <StaffPicker value={value} onChange={onChange} maxHeight={154} />
    </fieldset>
  );
}
