/*
 * Edits how one medication item is split into substances. MappingEditor holds no mapping itself:
 * it draws the value it is given and hands a whole new ItemMapping to onChange on each edit,
 * keeping only the open state locally. Each ComponentFields reports a small patch, which the
 * parent lays over the component at that index before passing the new list upwards. The row's
 * badge follows from the same value through mappingState.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Input, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import {
  doseLanguage,
  supplementDoseLine,
  supplementUnitLabel,
} from '@/features/supplements/lib/dose-line';
import { NO_VALUE } from '@/lib/format';
import { MAX_WINDOW_HOURS, MIN_HALF_LIFE_HOURS } from '../lib/dose-model';
import type { MedicationItem } from '../lib/dose-sources';
import {
  blankComponent,
  type ComponentMapping,
  CUSTOM,
  type ItemMapping,
  mappingState,
} from '../lib/substances';
import { ReferenceSelect } from './reference-select';

/**
 * Keyed by what mappingState returns. The same word completes the badge's translation key, so a
 * new state needs both a tone here and a text.
 */
const TONES = { mapped: 'success', unmapped: 'default', excluded: 'muted' } as const;

interface MappingEditorProps {
  item: MedicationItem;
  /** Tells items of one name apart. */
  planName: string;
  value: ItemMapping;
  /**
   * Receives the complete mapping, not a patch, so the receiver can store it as it is.
   */
  onChange: (mapping: ItemMapping) => void;
}

export function MappingEditor({ item, planName, value, onChange }: MappingEditorProps) {
  const { t, i18n } = useTranslation();
  // Closing the row unmounts the fields but loses nothing, because what was entered is in value.
  const [isOpen, setOpen] = useState(false);
  const language = doseLanguage(i18n.language);
  const { primary, secondary } = supplementDoseLine(
    { ...item, amount: finiteOrNull(item.amount) },
    language,
  );
  // Without a primary line the placeholder stands before the item's own unit. The string always
  // holds at least a space, so filter(Boolean) below keeps it even for an item with no unit.
  const amount = primary ?? `${NO_VALUE} ${item.unit ?? ''}`;
  const state = mappingState(value);
  const { components } = value;
  // Swaps the component list and leaves the rest, such as excluded, as it was. Callers build next
  // with with, toSpliced or a spread, which copy, so the array in value is never changed in place.
  const setComponents = (next: readonly ComponentMapping[]) =>
    onChange({ ...value, components: next });
  return (
    <section aria-label={item.name ?? ''} className="border-hairline border-t">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="flex h-8 w-full items-center gap-2 rounded-control text-left"
      >
        <UIcon
          name={isOpen ? 'chevron-down' : 'chevron-right'}
          size={14}
          className="text-foreground-muted"
        />
        <span className="w-56 shrink-0 truncate font-medium">{item.name}</span>
        <span className="min-w-0 flex-1 truncate text-foreground-muted">
          {[amount, secondary, planName].filter(Boolean).join(' · ')}
        </span>
        <Badge variant={TONES[state]}>{t(`medication.${state}`)}</Badge>
      </button>
      {isOpen && (
        <div className="flex flex-col gap-3 pb-4 pl-5.5">
          <p className="text-2xs text-foreground-muted">{t('medication.mappingHint')}</p>
          <Checkbox
            label={t('medication.exclude')}
            checked={value.excluded}
            onChange={({ target }) => onChange({ ...value, excluded: target.checked })}
          />
          {components.map((component, index) => (
            <ComponentFields
              key={component.key}
              component={component}
              unit={supplementUnitLabel(item.unit ?? '', 1, language) || t('medication.unit')}
              onChange={(patch) =>
                setComponents(components.with(index, { ...component, ...patch }))
              }
              onRemove={
                components.length > 1
                  ? () => setComponents(components.toSpliced(index, 1))
                  : undefined
              }
            />
          ))}
          <Button
            variant="secondary"
            size="sm"
            className="self-start"
            onClick={() => setComponents([...components, blankComponent()])}
          >
            <UIcon name="plus" size={14} />
            {t('medication.addComponent')}
          </Button>
        </div>
      )}
    </section>
  );
}

interface ComponentFieldsProps {
  component: ComponentMapping;
  unit: string;
  /**
   * Carries just the changed fields. The parent spreads them over the component, so a field that
   * isn't named keeps its value.
   */
  onChange: (patch: Partial<ComponentMapping>) => void;
  /** Given only in a product of several substances. */
  onRemove: (() => void) | undefined;
}

/**
 * The presence of onRemove does two jobs: it shows the remove button and switches the strength
 * hint to the one for combinations. With a single component it is undefined, so the last one can't
 * be removed. Name and half-life appear for CUSTOM alone, but choosing another reference patches
 * referenceId only, so what was typed there stays in the mapping.
 */
function ComponentFields({ component, unit, onChange, onRemove }: ComponentFieldsProps) {
  const { t } = useTranslation();
  // Props to spread into an Input for one field of the component.
  const field = (name: keyof ComponentMapping) => ({
    value: component[name],
    // The text goes on unparsed: typing 250 as the strength sends { strength: '250' }.
    onChange: ({ target }: { target: { value: string } }) => onChange({ [name]: target.value }),
  });
  return (
    <div className="grid grid-cols-[3fr_2fr] items-start gap-x-4 gap-y-2">
      <ReferenceSelect
        includeUnmapped
        value={component.referenceId}
        onChange={(referenceId) => onChange({ referenceId })}
      />
      <Input
        {...field('strength')}
        type="number"
        min={0}
        step="any"
        label={t('medication.strength', { unit })}
        hint={t(onRemove ? 'medication.combinationStrength' : 'medication.strengthHint')}
      />
      {component.referenceId === CUSTOM && (
        <>
          <Input {...field('name')} label={t('medication.substanceName')} />
          <Input
            {...field('halfLife')}
            type="number"
            min={MIN_HALF_LIFE_HOURS}
            max={MAX_WINDOW_HOURS}
            step="any"
            label={t('medication.halfLife')}
          />
        </>
      )}
      {onRemove && (
        <Button variant="ghost" size="sm" className="-ml-2 justify-self-start" onClick={onRemove}>
          {t('medication.removeComponent')}
        </Button>
      )}
    </div>
  );
}
