/** A client who gets a contract before they have an account, without an invitation. */
export interface ClientPreparationInput {
  readonly company_id: string;
  readonly email: string;
  readonly first_name?: string | undefined;
  readonly last_name?: string | undefined;
  /** Of the contract. */
  readonly title?: string | undefined;
}

export interface PreparedClientRefreshInput {
  readonly company_id: string;
  readonly user_id: string;
  readonly contract_id: string;
}

export interface ClientPreparationResult {
  readonly user_id: string;
  readonly contract_id: string;
  readonly new_user: boolean;
  readonly invite_sent: false;
  /** False is not a failure: the server holds new rows back from pulls for some seconds. */
  readonly roster_synced: boolean;
}
