/*
 * Offers the machines for a piece of equipment as a single-choice listbox, led by an entry for no
 * particular machine. The variants hook delivers the machines, which are narrowed to those offered
 * to the signed-in user or the client and then given their names. One array of entries feeds both
 * the listbox hook and the rendered options, and a pick goes back to the parent through onChange.
 * The choice itself is not stored here; it comes in as value.
 */
import { useId, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { Field } from '@/components/ui/field';
import { ListOption, OptionList } from '@/components/ui/option-list';
import { SelectTrigger } from '@/components/ui/select-trigger';
import { useListbox } from '@/components/ui/use-listbox';
import { useAuthStore } from '@/stores/auth-store';
import {
  type EquipmentChoice,
  useEquipmentMachineLabels,
  useEquipmentVariants,
} from '../hooks/use-equipment-variants';
import { isOfferedTo } from '../lib/equipment-variants';

interface EquipmentVariantPickerProps extends EquipmentChoice {
  /** Who trains on it, if that is known. */
  clientId?: string | null | undefined;
  value: string | null;
  onChange: (variantId: string | null) => void;
  disabled?: boolean;
  placeholder?: string;
  label?: string;
}

/** Chooses the machine that an exercise is done on, or none. */
export function EquipmentVariantPicker({
  clientId,
  value,
  onChange,
  disabled,
  placeholder,
  label,
  ...equipment
}: EquipmentVariantPickerProps) {
  const { t } = useTranslation();
  const id = useId();
  const anchorRef = useRef<HTMLButtonElement>(null);
  const { variants, isLoading, error } = useEquipmentVariants(equipment);
  const { nameOf } = useEquipmentMachineLabels();
  const none = placeholder ?? t('workouts.equipmentVariant.anyVariant');
  const name = label ?? t('workouts.equipmentVariant.label');
  // An empty list reads differently when the search was tied to one equipment than when it was
  // not. A load error takes precedence over both texts.
  const noneFound = equipment.equipmentId ? 'noVariantsForEquipment' : 'noVariantsYet';

  const userId = useAuthStore((auth) => auth.userId);
  // The chosen machine stays in the list even if it is offered to neither person, so an earlier
  // choice can still be seen and kept.
  const machines = variants
    .filter((machine) => machine.id === value || isOfferedTo(machine, [userId, clientId]))
    .map(({ id, isGlobal }) => ({ value: id, isGlobal, label: nameOf(id) }));
  const entries = [{ value: '', isGlobal: false, label: none }, ...machines];
  // Options refer to their entry by index, so this must be the same array, in the same order, as
  // the one mapped below.
  const list = useListbox({
    entries,
    value: value ?? '',
    disabled,
    anchorRef,
    // The listbox works with strings, so null travels as the value of the first entry and is
    // turned back into null here.
    onPick: (entry) => onChange(entry.value || null),
  });

  // This return has to stay below the hooks, which React needs to run in the same order on each
  // render.
  if (isLoading)
    return (
      <p className="text-2xs text-foreground-subtle">
        {t('workouts.equipmentVariant.loadingVariants')}
      </p>
    );
  return (
    <Field id={id} label={label}>
      <SelectTrigger
        ref={anchorRef}
        id={id}
        list={list}
        aria-label={name}
        disabled={disabled}
        placeholder={none}
        chosen={value ? nameOf(value) : undefined}
        className="h-6 gap-1 pr-1"
      />
      <OptionList list={list} aria-label={name} maxHeight={270}>
        {entries.map((entry, index) => (
          <ListOption key={entry.value} list={list} index={index} title={entry.label}>
            {entry.label}
            {entry.isGlobal && (
              <Badge variant="info" className="ml-2">
                {t('workouts.equipmentVariant.global')}
              </Badge>
            )}
          </ListOption>
        ))}
        {machines.length === 0 && (
          <p className="px-2 py-1 text-foreground-muted">
            {t(`workouts.equipmentVariant.${error ? 'loadFailed' : noneFound}`)}
          </p>
        )}
      </OptionList>
    </Field>
  );
}
