export interface ClientRosterQuery {
  readonly search?: string | undefined;
  readonly onlyMine?: boolean | undefined;
  readonly offset?: number | undefined;
  /** Without one, every row from `offset` on. */
  readonly limit?: number | undefined;
}

export interface ClientRosterTrainer {
  readonly id: string;
  readonly name: string;
}

export interface ClientRosterItem {
  /** The client's user id. */
  readonly id: string;
  readonly firstName: string;
  readonly lastName: string;
  readonly email: string;
  readonly avatarUrl: string | null;
  readonly phone: string | null;
  readonly fitnessLevel: string | null;
  readonly isCoach: boolean;
  /** Those of the client's open contracts. */
  readonly trainers: readonly ClientRosterTrainer[];
  /** Substituting for the client's trainer doesn't count. */
  readonly isMine: boolean;
  /** Set for whoever isn't coached now: all contracts are over, or the open ones are being prepared. */
  readonly standing?: 'former' | 'pending';
  readonly groupName?: string;
  readonly groupAbbreviation?: string;
  readonly groupColor?: string;
  /** The absent trainers of this client for whom the caller substitutes right now. */
  readonly substitutingForNames?: readonly string[];
}

/** No total depends on the page. */
export interface ClientRosterResult {
  readonly items: readonly ClientRosterItem[];
  /** After the search and the only-mine filter: what the pages walk through. */
  readonly total: number;
  /** Before any filter. */
  readonly companyTotal: number;
  /** After the search; `myTotal` and `otherTotal` split it. */
  readonly matchingTotal: number;
  readonly myTotal: number;
  readonly otherTotal: number;
  readonly absentTrainerNames: readonly ClientRosterTrainer[];
}
