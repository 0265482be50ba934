import { ContractsApiError } from './contracts-api-error';

/** The server puts these into the message of a 409, some of them as a sentence. */
const REASONS: ReadonlyMap<string, string> = new Map([
  ['annotation_changed', 'annotation_changed'],
  ['library_changed', 'library_changed'],
  ['template_name_taken', 'template_name_taken'],
  ['Annotation changed', 'annotation_changed'],
  ['Template library changed', 'library_changed'],
  ['Template name already exists', 'template_name_taken'],
]);

/** Adds `details.reason`, by which the pages tell conflicts apart, to a known 409. */
export async function withConflictReason<T>(request: Promise<T>): Promise<T> {
  try {
    return await request;
  } catch (error) {
    if (!(error instanceof ContractsApiError) || error.status !== 409) throw error;
    const reason = REASONS.get(error.message.trim());
    if (!reason) throw error;
    throw new ContractsApiError(error.message, 409, error.code, { ...error.details, reason });
  }
}
