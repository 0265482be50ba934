/** An exercise or a person that is probably the one about to be created. */
export interface DuplicateMatch<Entity> {
  readonly entity: Entity;
  /** From 0 to 1. */
  readonly similarity: number;
  readonly matchedField: 'name' | 'email';
  readonly matchedValue: string;
}

export interface DuplicateCheckResult<Entity = unknown> {
  readonly hasPotentialDuplicates: boolean;
  /** The most similar first. */
  readonly matches: readonly DuplicateMatch<Entity>[];
}

export interface ExerciseCandidate {
  readonly id: string;
  readonly name: string;
}

export interface ProfileCandidate {
  readonly uuid: string;
  readonly first_name: string | null;
  readonly last_name: string | null;
  readonly email: string | null;
  readonly display_name: string | null;
}

/** Name or address may be empty. */
export interface ProfileDuplicateRequest {
  /** The account that the page believes to act for. */
  readonly actorId: string | undefined;
  readonly companyId: string | undefined;
  readonly name: string;
  readonly email: string;
}
