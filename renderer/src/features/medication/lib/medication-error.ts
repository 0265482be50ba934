export type MedicationFailure = `medication.${
  | 'invalidParameters'
  | 'invalidWindow'
  | 'invalidDose'
  | 'tooManyEvents'
  | 'incompleteData'}`;

/** Its message is a translation key. */
export class MedicationError extends Error {
  constructor(readonly key: MedicationFailure) {
    super(key);
  }
}

/** The result, or the key of the model's refusal. Any other error is a bug and passes. */
export function attempt<Value>(
  compute: () => Value,
): { value: Value; failure?: never } | { value?: never; failure: MedicationFailure } {
  try {
    return { value: compute() };
  } catch (error) {
    if (error instanceof MedicationError) return { failure: error.key };
    throw error;
  }
}
