import { useUnitSystem } from '@/hooks/use-unit-system';
import {
  displayWeightToKg,
  kgToDisplayWeight,
  kgToInputWeight,
  weightUnitLabel,
} from '@/lib/format';

type Kilograms = number | null | undefined;

/** The pack's weights as the viewer reads them. The captions name the unit. */
export function usePackWeights() {
  const system = useUnitSystem();
  return {
    unit: weightUnitLabel(system),
    weight: (kg: Kilograms) => (kg == null ? null : kgToDisplayWeight(kg, system)),
    /** What was on the bar, as the plan and the session show it. */
    load: (kg: Kilograms) => (kg == null ? null : kgToInputWeight(kg, system)),
    /** Not by the tenth, which would swallow most trends. */
    change: (kg: Kilograms) => (kg == null ? null : kg / displayWeightToKg(1, system)),
  };
}
