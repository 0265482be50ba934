import type { AiChangeStep } from '@shared/ai/records';
import { editRulesOf } from '../../sdk/offline/edits/rules-by-table';
import { matchesServerField } from '../server-fields';

/** An assistant names the workout to change a load in it, and repeats what a goal is. */
export function onlyChanges(steps: readonly AiChangeStep[]): readonly AiChangeStep[] {
  const changes = steps.flatMap((step) => {
    const { table, operation, values, before = {} } = step;
    if (operation !== 'update') return step;
    const changed = Object.entries(values).filter(
      ([name, value]) => !matchesServerField(table, name, value, before[name]),
    );
    if (changed.length === 0) return [];
    // What is said of a plan decides what is stored besides, also where it repeats something.
    return editRulesOf(table).completed ? step : { ...step, values: Object.fromEntries(changed) };
  });
  // Another approval may have written all of it.
  return changes[0] ? changes : steps;
}
