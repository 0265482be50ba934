/*
 * Offers the company's coaches as a grid of checkboxes and reports the changed list of ids on each
 * click. It keeps no selection itself: the parent owns the value and has to pass the new one back.
 */
import { useTranslation } from 'react-i18next';
import { Checkbox } from '@/components/ui/checkbox';
import { toggled } from '@/lib/toggled';
import { useCoaches } from '../hooks/use-coaches';
import { OutsideTeamNote } from './outside-team-note';

interface CoachChecklistProps {
  /**
   * May hold ids that have no checkbox here, as the boxes come from useCoaches alone; the note
   * below therefore gets the whole list.
   */
  value: readonly string[];
  /**
   * Receives the full new selection, not just the id that was clicked.
   */
  onChange: (trainerIds: readonly string[]) => void;
}

/** Chooses any number of the company's coaches. */
export function CoachChecklist({ value, onChange }: CoachChecklistProps) {
  const { t } = useTranslation();
  const { options } = useCoaches();
  return (
    <fieldset>
      <legend className="mb-1 font-medium">{t('admin.contractsList.trainers')}</legend>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(180px,1fr))] gap-x-4">
        {options.map(({ value: id, label: name }) => (
          <Checkbox
            key={id}
            label={name}
            checked={value.includes(id)}
            onChange={() => onChange(toggled(value, id))}
            className="h-7"
          />
        ))}
      </div>
      <OutsideTeamNote trainerIds={value} />
    </fieldset>
  );
}
