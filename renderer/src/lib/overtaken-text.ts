/** Stands as the error of a field until the user has chosen between the two versions. */
export interface OtherVersion {
  /** What somebody else has saved while the user was typing. */
  readonly stored: string;
  readonly onKeepOwn: () => void;
  readonly onTakeStored: () => void;
}

export type FieldError = string | OtherVersion | undefined;
