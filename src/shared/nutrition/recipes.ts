export interface CompanyRecipeFields {
  /** Unique within the company: a taken name fails with status 409. */
  readonly name: string;
  readonly description: string | null;
  readonly category: string;
  readonly difficulty: string | null;
  /** Servings, ingredients, steps, tags and macros. A save replaces it whole. */
  readonly data: unknown;
}

export interface CompanyRecipeRow extends CompanyRecipeFields {
  readonly id: string;
  readonly company_id: string;
  readonly is_published: boolean;
  readonly updated_at: string;
}

export type CreateCompanyRecipeInput = CompanyRecipeFields & { readonly id: string };

/** A null leaves the description or difficulty as it is; only the `clear_` flags empty them. */
export interface UpdateCompanyRecipeInput extends Partial<CompanyRecipeFields> {
  readonly clear_description?: boolean;
  readonly clear_difficulty?: boolean;
}

/** The copy of a company recipe that one client gets, under a new id. */
export interface AssignRecipeInput extends Partial<CompanyRecipeFields> {
  readonly id: string;
  readonly name: string;
}

/** A recipe in a client's own app. Staff only read it. */
export interface PersonalRecipeRow extends CompanyRecipeFields {
  readonly id: string;
  readonly user_id: string;
  readonly is_favorite: boolean;
  readonly times_cooked: number;
  /** By language: `name`, `description` and the translated parts of `data`. */
  readonly translations?: unknown;
  readonly updated_at: string;
  readonly deleted_at?: string | null;
}
