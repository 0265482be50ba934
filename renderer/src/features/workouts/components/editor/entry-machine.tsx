/*
 * Shows the section of an entry in which its machine is chosen, with the current machine as a
 * badge. The choice is not stored here: it goes to the parent together with a flag that tells
 * whether loads are in kilograms both before and after the change.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { isKilogramDenominated } from '@shared/training/load-units';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { EquipmentVariantPicker } from '@/features/exercises/components/equipment-variant-picker';
import {
  useEquipmentMachineLabels,
  useEquipmentVariants,
} from '@/features/exercises/hooks/use-equipment-variants';
import { EntrySection } from '../entry-action';
import { useEditorScope } from './editor-scope';

interface EntryMachineProps {
  exercise: ExerciseListItem;
  variantId: string | null;
  /**
   * `inKilograms` covers both sides of the change. From no machine to one in kilograms it is true;
   * from a machine in levels to no machine it is false, as the old side fails.
   */
  onChange: (variantId: string | null, inKilograms: boolean) => void;
}

export function EntryMachine({ exercise, variantId, onChange }: EntryMachineProps) {
  const { t } = useTranslation();
  const { plan } = useEditorScope();
  const [open, setOpen] = useState(false);
  const { nameOf } = useEquipmentMachineLabels();
  const { variants } = useEquipmentVariants();
  // An entry that already has a variant keeps its section even if its exercise lists no equipment,
  // so the variant can still be seen and changed. The return has to stay below the hooks, which
  // must run in the same order on each render.
  if (exercise.equipmentIds.length === 0 && !variantId) return null;
  /** One that is gone may have had levels. */
  const countsKilograms = (machineId: string | null) =>
    !machineId ||
    variants.some(({ id, loadUnit }) => id === machineId && isKilogramDenominated(loadUnit));
  return (
    <EntrySection
      title={t('workouts.editor.machine')}
      badge={variantId && <Badge>{nameOf(variantId)}</Badge>}
      open={open}
      onToggle={setOpen}
    >
      <p className="text-2xs text-foreground-subtle">{t('workouts.editor.machineHelp')}</p>
      <div className="max-w-80">
        <EquipmentVariantPicker
          clientId={plan?.clientId}
          equipmentIds={exercise.equipmentIds}
          value={variantId}
          onChange={(picked) =>
            picked !== variantId && onChange(picked, [variantId, picked].every(countsKilograms))
          }
        />
      </div>
    </EntrySection>
  );
}
