export interface FoodPortion {
  /** Absent on portions that the server derives. */
  readonly id?: string;
  readonly food_id?: string;
  readonly unit: 'g' | 'ml';
  readonly amount: number;
  readonly label_key: string;
  /** By language tag: `de` or `de_DE`. */
  readonly j_label_i18n: Readonly<Record<string, string>>;
  readonly is_default?: boolean;
  readonly sort_order?: number;
  readonly source?: 'curated' | 'derived';
  readonly derived_from?: string;
}

/** A row of the server's food catalogue. Nutrients are per 100 g or 100 ml. */
export interface FoodProduct {
  readonly id: string;
  readonly name: string;
  readonly brand?: string | null;
  readonly barcode?: string | null;
  readonly category?: string | null;
  readonly source: string;
  readonly source_attribution?: { readonly name: string; readonly license: string } | null;
  readonly verified?: boolean | null;
  readonly energy_kcal?: number | null;
  readonly protein_g?: number | null;
  readonly carbs_g?: number | null;
  readonly fat_g?: number | null;
  readonly fiber_g?: number | null;
  readonly serving_size_g?: number | null;
  readonly serving_size_ml?: number | null;
  readonly packaging_size?: {
    readonly value: number;
    readonly unit: string;
    readonly multiplier?: number;
  } | null;
  readonly micronutrients?: Readonly<Record<string, unknown>> | null;
  readonly image_url?: string | null;
  readonly image_small_url?: string | null;
  /** Absent means that the generic portions apply. */
  readonly portions?: readonly FoodPortion[];
}

/** The country whose retail products a client is offered. */
export interface ClientFoodMarket {
  readonly country: string | null;
  /** `unset` when no market is known. */
  readonly source: string;
}
