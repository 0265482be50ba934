/*
 * Lists the heaviest weight that a client has lifted for each pairing of exercise and machine. The
 * records come from the rollup of personal records, while the names of machines and exercises come
 * from two separate lookups. A short list is shown first and a button opens the rest.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { useEquipmentMachineLabels } from '@/features/exercises/hooks/use-equipment-variants';
import { useExerciseNameLookup } from '@/features/exercises/hooks/use-exercise-name-lookup';
import { formatWeight, NO_VALUE, type UnitSystem } from '@/lib/format';
import { usePRRollup } from '../../hooks/use-portfolio-analytics';
import { FigureRow, Group } from '../parts';

/**
 * With 5 records there is no button; with 6, five rows show and the button offers all 6.
 */
const MACHINE_RECORDS_COLLAPSED = 5;

export function MachineRecords({
  clientId,
  unitSystem,
}: {
  clientId: string;
  unitSystem: UnitSystem;
}) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.clientPanel.workout' });
  const { machineRecords } = usePRRollup({ clientUserId: clientId });
  const { machineFor, nameOf } = useEquipmentMachineLabels();
  // Asks for names for all records, before the filter below, as hooks must run in the same order
  // on each render and so can't follow the early return.
  const exerciseName = useExerciseNameLookup(machineRecords.map(({ exerciseId }) => exerciseId));
  const [isExpanded, setExpanded] = useState(false);
  // A weight without its machine would invite comparing across machines.
  const records = machineRecords.filter(({ equipmentVariantId }) => machineFor(equipmentVariantId));
  // Also covers the time before the machine names are known, so the group appears without a
  // loading state.
  if (records.length === 0) return null;
  // The row key joins exercise and machine because neither is unique alone: one machine can serve
  // several exercises, and one exercise can be done on several machines. An undefined end makes
  // slice return the whole list.
  return (
    <Group title={t('machineRecords')}>
      {records
        .slice(0, isExpanded ? undefined : MACHINE_RECORDS_COLLAPSED)
        .map(({ exerciseId, equipmentVariantId, maxWeightKg }) => (
          <FigureRow
            key={`${exerciseId}/${equipmentVariantId}`}
            label={`${exerciseName(exerciseId)} · ${nameOf(equipmentVariantId)}`}
          >
            {formatWeight(maxWeightKg, 1, NO_VALUE, unitSystem)}
          </FigureRow>
        ))}
      {records.length > MACHINE_RECORDS_COLLAPSED && (
        <Button
          variant="ghost"
          size="sm"
          className="-ml-2"
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? t('machineRecordsLess') : t('machineRecordsAll', { count: records.length })}
        </Button>
      )}
    </Group>
  );
}
