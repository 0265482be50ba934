/*
 * Lets a user pick a food and writes it to a client's diary for the given day. The select decides
 * which destination receives it, and picking a food in the dialog starts the write at once. The
 * write runs through `useAction`, whose busy state is passed to the dialog.
 */
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Select } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useEntityCreate } from '@/hooks/use-entity';
import { showSuccessToast } from '@/lib/feedback';
import { type DiaryDestination, loggedFoodColumns } from '../../lib/diary-sections';
import type { PickedFood } from '../../lib/food-entries';
import { FoodPickerDialog } from '../foods/food-picker-dialog';

interface LogFoodProps {
  userId: string;
  contractId: string | null;
  day: string;
  destinations: readonly DiaryDestination[];
  onClose: () => void;
}

/** Adds a food to the diary on the client's behalf. */
export function LogFood({ userId, contractId, day, destinations, onClose }: LogFoodProps) {
  const { t } = useTranslation();
  const selectId = useId();
  const creation = useEntityCreate('nutritionEntries', { meta: { silent: true } });
  const { run, isBusy } = useAction();
  // Holds the key rather than the destination object, so the choice survives a new `destinations`
  // array.
  const [chosenKey, choose] = useState<string>();
  // Before a choice, or when the chosen key is no longer offered, the first destination applies.
  // With an empty list this is `undefined`, the select shows an empty value and `log` does
  // nothing.
  const destination = destinations.find(({ key }) => key === chosenKey) ?? destinations[0];

  // The toast and the closing wait for the write, so a rejected one skips both and leaves the
  // picker open for another try.
  async function log(food: PickedFood): Promise<void> {
    if (!destination) return;
    const owner = { user_id: userId, client_contract_id: contractId };
    // Columns from `loggedFoodColumns` come last and would win over an owner column of the same
    // name.
    await creation.mutateAsync({ ...owner, ...loggedFoodColumns(food, day, destination) });
    showSuccessToast(t('nutrition.diary.logged', { name: food.name }));
    onClose();
  }

  return (
    <div className="flex flex-col gap-3 rounded-card border border-hairline p-3">
      <div className="flex items-center gap-3">
        <label htmlFor={selectId} className="font-medium">
          {t('nutrition.diary.logInto')}
        </label>
        <Select
          id={selectId}
          value={destination?.key ?? ''}
          options={destinations.map(({ key, title }) => ({ value: key, label: title }))}
          onChange={({ target }) => choose(target.value)}
          className="w-56"
        />
      </div>
      <FoodPickerDialog
        scope={{ contractId }}
        isBusy={isBusy}
        onPick={(food) => run(() => log(food))}
        onClose={onClose}
      />
    </div>
  );
}
