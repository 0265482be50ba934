/*
 * Edits a list of micronutrient targets, some of which may still lack a name. What is typed is
 * kept in local state, and the parent hears just of the part that can be stored. At each drawing
 * the rows are worked out anew from both: the local rows as they stand while they agree with the
 * targets, otherwise the targets merged with the local rows. The handlers start from these rows
 * and end in `change`, which updates both sides.
 */
import type { MicronutrientTarget } from '@shared/nutrition/macro-targets';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import {
  defaultUnitFor,
  MICRONUTRIENT_CATALOG,
  MICRONUTRIENT_UNITS,
  mergeInProgressMicronutrients,
  micronutrientsDiffer,
  persistableMicronutrients,
  renameMicronutrient,
} from '../../lib/micronutrients';
import { AmountField } from '../amount-field';
import { RowAction } from '../row-action';
import { EditorSection } from './editor-section';

const UNIT_OPTIONS = MICRONUTRIENT_UNITS.map((unit) => ({ value: unit, label: unit }));
/**
 * Built once, as the catalogue depends on neither props nor language. A datalist merely suggests,
 * so a name outside it can be typed as well.
 */
const SUGGESTIONS = MICRONUTRIENT_CATALOG.map(({ name }) => <option key={name} value={name} />);

type Rows = readonly MicronutrientTarget[];

interface MicronutrientTargetsEditorProps {
  targets: Rows | undefined;
  onChange: (targets: Rows) => void;
}

/** Rows without a name live only here, so they don't count as an edit and outlast every refetch. */
export function MicronutrientTargetsEditor({ targets, onChange }: MicronutrientTargetsEditorProps) {
  const { t } = useTranslation();
  // The input refers to its datalist by id, which must be unique in the page even if two of these
  // editors are open.
  const suggestionsId = `micronutrient-name-suggestions${useId()}`;
  // Starts empty even if there are targets: the first rows then come from the targets through the
  // merge below.
  const [typed, setTyped] = useState<Rows>([]);
  // While both sides agree, the typed rows are drawn untouched, so a row in progress keeps its
  // place. Once the targets change from outside, they lead, and the typed rows are merged into
  // them.
  const rows = micronutrientsDiffer(typed, targets)
    ? mergeInProgressMicronutrients(persistableMicronutrients(targets), typed)
    : typed;

  // The local rows are updated in either case, the parent just on a real difference. Pressing
  // "Add" turns [iron] into [iron, unnamed]: the new row appears, but `onChange` isn't called, as
  // a row without a name is no edit.
  function change(next: Rows): void {
    setTyped(next);
    if (micronutrientsDiffer(targets, next)) onChange(persistableMicronutrients(next));
  }

  // `with` and `toSpliced` copy the list, so neither the local state nor the parent's targets are
  // changed in place. React applies `autoFocus` at mount, which puts the cursor into a row just
  // added. A row without a unit shows the default for its name, but that default isn't written to
  // the row until a unit is chosen.
  return (
    <EditorSection
      title={t('nutrition.templateEditor.micronutrients')}
      action={
        <RowAction
          icon="plus"
          aria-label={t('nutrition.templateEditor.addMicronutrient')}
          onClick={() => change([...rows, { name: '', unit: 'mg' }])}
        >
          {t('nutrition.foodDb.add')}
        </RowAction>
      }
    >
      <datalist id={suggestionsId}>{SUGGESTIONS}</datalist>
      {rows.map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row's only identity is the name being typed
        <div key={index} className="-mr-1 grid grid-cols-[1fr_60px_68px_auto] items-center gap-x-2">
          <Input
            autoFocus={row.name === ''}
            list={suggestionsId}
            aria-label={t('nutrition.templateEditor.micronutrientNamePlaceholder')}
            placeholder={t('nutrition.templateEditor.micronutrientNamePlaceholder')}
            value={row.name}
            onChange={({ target }) =>
              change(rows.with(index, renameMicronutrient(row, target.value)))
            }
            className="h-7 min-w-0"
          />
          <AmountField
            step="any"
            aria-label={t('nutrition.templateEditor.micronutrientAmount')}
            value={row.amount}
            onChange={(amount) => change(rows.with(index, { ...row, amount }))}
          />
          <Select
            density="compact"
            aria-label={t('nutrition.foodDb.unit')}
            options={UNIT_OPTIONS}
            value={row.unit ?? defaultUnitFor(row.name)}
            onChange={({ target }) => change(rows.with(index, { ...row, unit: target.value }))}
          />
          <RemoveButton
            icon="close"
            label={t('nutrition.templateEditor.removeMicronutrient')}
            onClick={() => change(rows.toSpliced(index, 1))}
          />
        </div>
      ))}
    </EditorSection>
  );
}
