import type { Language } from '../text/language';

export interface LegalStatusQuery {
  /** `b2c`: the user's own documents and consents. `b2b`: the company's agreements. */
  readonly audience: 'b2c' | 'b2b';
  readonly locale: Language;
  readonly company_id?: string | undefined;
}

export interface LegalHistoryQuery {
  readonly offset?: number | undefined;
  readonly limit?: number | undefined;
  readonly company_id?: string | undefined;
}

export interface LegalDocumentVersion {
  readonly id: string;
  readonly sha256: string;
  readonly kind: string;
  readonly scope: string;
  readonly company_id: string | null;
  readonly company?: Readonly<Record<string, unknown>> | null;
  readonly title: string;
  readonly text: string;
  readonly annexes: readonly unknown[];
  readonly declaration: string;
}

export interface LegalAcceptanceRequest {
  readonly expected_actor_id: string;
  /** Chosen by the page, and used again when it retries. */
  readonly id: string;
  readonly document_id: string;
  readonly document_hash: string;
  readonly company_id?: string | undefined;
  readonly actor_name?: string | undefined;
  /** The signer confirms the authority to sign for the company. */
  readonly authority_confirmed?: boolean | undefined;
}

export interface LegalReceipt {
  readonly id: string;
  readonly actor_id: string;
  readonly actor_name: string | null;
  readonly kind: string;
  readonly scope: string;
  readonly document_id: string;
  readonly document_hash: string;
  readonly company_id: string | null;
  readonly accepted_at: string;
  readonly withdrawn_at: string | null;
  readonly document?: LegalDocumentVersion | null;
}

export interface LegalRequirement {
  readonly kind: string;
  readonly scope: string;
  readonly status: 'pending' | 'accepted' | 'withdrawn' | 'unavailable';
  readonly document: LegalDocumentVersion | null;
  readonly acceptance: LegalReceipt | null;
}

export interface ServerLegalStatus {
  readonly requirements: readonly LegalRequirement[];
  readonly erasures?: readonly {
    readonly id: string;
    readonly scope: string;
    readonly status: string;
    readonly cutoff_at: string;
  }[];
  readonly enforcement?: boolean;
  readonly health_epochs?: Readonly<Record<string, number>>;
}

export interface LegalStatus extends ServerLegalStatus {
  /** The scopes that were withdrawn on this machine and that the server has not confirmed. */
  readonly local_withdrawals: readonly string[];
}

export interface LegalHistoryPage {
  readonly items: readonly LegalReceipt[];
}
