import { finiteOrNull } from '@shared/core/numbers';
import type { MedicationParameters } from './dose-model';
import { type MedicationItem, productOf } from './dose-sources';
import { type MedicationReference, matchMedicationReference, referenceById } from './references';

export const CUSTOM = 'custom';

export interface ComponentMapping {
  /** Stays the same when another component is removed, unlike the index. */
  readonly key: string;
  /** A reference's id, `CUSTOM`, or empty while unmapped. */
  readonly referenceId: string;
  readonly name: string;
  readonly halfLife: string;
  /** mg of this substance in one unit of the item. */
  readonly strength: string;
}

export interface ItemMapping {
  readonly excluded: boolean;
  readonly components: readonly ComponentMapping[];
}

/** By product and active dose: what takes their place has another substance or strength. */
export type Mappings = Readonly<Record<string, ItemMapping>>;

export interface Substance {
  readonly id: string;
  /** What parameters and scenarios are kept under: a custom substance's id can pass to another. */
  readonly key: string;
  readonly name: string;
  readonly halfLife: number;
  readonly reference: MedicationReference | null;
  readonly items: { readonly item: MedicationItem; readonly strength: number | undefined }[];
}

/** Blank or unreadable text fails every later check; it never counts as 0. */
export const numberOf = (text: string): number => finiteOrNull(text) ?? Number.NaN;

export const blankComponent = (key: string = crypto.randomUUID()): ComponentMapping => ({
  key,
  referenceId: '',
  name: '',
  halfLife: '',
  strength: '',
});

export const mappingKey = (item: MedicationItem): string => `${productOf(item)} ${item.dosage}`;

/** What the trainer chose, else what the item's exact name maps to. */
export const mappingOf = (item: MedicationItem, mappings: Mappings): ItemMapping =>
  mappings[mappingKey(item)] ?? {
    excluded: false,
    components: [
      {
        ...blankComponent(mappingKey(item)),
        referenceId: matchMedicationReference(item.name ?? '')?.id ?? '',
      },
    ],
  };

const isKnown = ({ referenceId, name, halfLife }: ComponentMapping): boolean =>
  referenceId === CUSTOM
    ? name.trim() !== '' && numberOf(halfLife) > 0
    : referenceById(referenceId) !== null;

export function mappingState({ excluded, components }: ItemMapping) {
  if (excluded) return 'excluded';
  return components.every(isKnown) ? 'mapped' : 'unmapped';
}

export function substancesOf(items: readonly MedicationItem[], mappings: Mappings): Substance[] {
  const substances = new Map<string, Substance>();
  for (const item of items) {
    const { excluded, components } = mappingOf(item, mappings);
    for (const [index, component] of components.entries()) {
      if (excluded || !isKnown(component)) continue;
      const reference = referenceById(component.referenceId);
      const id = reference?.id ?? `${CUSTOM}:${item.id}:${index}`;
      const substance = substances.get(id) ?? {
        id,
        key: reference?.id ?? component.key,
        name: reference?.name ?? component.name.trim(),
        halfLife: reference?.halfLifeHours ?? numberOf(component.halfLife),
        reference,
        items: [],
      };
      // A product's total mass is never given to each of its ingredients.
      const isWholeProduct = components.length === 1 && component.strength.trim() === '';
      substance.items.push({
        item,
        strength: isWholeProduct ? undefined : numberOf(component.strength),
      });
      substances.set(id, substance);
    }
  }
  return [...substances.values()];
}

export interface ParameterForm {
  readonly halfLife: string;
  readonly absorption: string;
  readonly concentration: boolean;
  readonly availability: string;
  readonly litres: string;
}

export const supportsConcentration = ({ reference }: Substance): boolean =>
  reference?.concentrationSupported !== false;

export const parameterForm = (
  substance: Substance,
  typed: Partial<ParameterForm> = {},
): ParameterForm => ({
  halfLife: String(Number(substance.halfLife.toPrecision(6))),
  absorption: '',
  availability: '',
  litres: '',
  ...typed,
  concentration: typed.concentration === true && supportsConcentration(substance),
});

export const modelParameters = (form: ParameterForm): MedicationParameters => ({
  halfLifeHours: numberOf(form.halfLife),
  ...(form.absorption !== '' && { absorptionHalfLifeHours: numberOf(form.absorption) }),
  ...(form.concentration && {
    bioavailability: numberOf(form.availability),
    distributionLitres: numberOf(form.litres),
  }),
});
