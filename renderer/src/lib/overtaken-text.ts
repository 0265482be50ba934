interface Versions {
  readonly own: string;
  /** The stored text that the user has last seen. */
  readonly base: string;
  readonly stored: string;
}

/** Whether saving would replace words of somebody else that the user hasn't seen. */
export const isOvertaken = ({ own, base, stored }: Versions): boolean =>
  own !== base && stored !== base && stored !== own;

/** Stands as the error of a field until the user has chosen between the two versions. */
export interface OtherVersion {
  /** What somebody else has saved while the user was typing. */
  readonly stored: string;
  readonly onKeepOwn: () => void;
  readonly onTakeStored: () => void;
}

export type FieldError = string | OtherVersion | undefined;
