import type { UnknownRecord } from '../core/guards';

export const INTAKE_LIMITS = {
  label: 200,
  accessCode: 64,
  message: 2000,
  address: 500,
  trainers: 50,
  page: 100,
} as const;

/** The public address under which prospects fill in a survey template. */
export interface SurveyPublicLink {
  readonly id: string;
  readonly survey_id: string;
  readonly url: string;
  readonly label: string;
  readonly is_active: boolean;
  /** While the template is unpublished the page is not found, whatever else is set. */
  readonly survey_published: boolean;
  readonly expires_at: string | null;
  readonly max_submissions: number | null;
  readonly daily_cap?: number | null;
  readonly submission_count?: number;
  readonly has_access_code: boolean;
  readonly assign_trainer_ids: readonly string[];
}

interface SurveyLinkSettings {
  readonly label?: string | undefined;
  readonly assign_trainer_ids?: readonly string[] | undefined;
  /** Empty removes the code. */
  readonly access_code?: string | undefined;
  /** Null for no expiry. */
  readonly expires_at?: string | null | undefined;
  /** Null for no cap. */
  readonly max_submissions?: number | null | undefined;
}

export interface CreateSurveyLinkInput extends SurveyLinkSettings {
  readonly survey_id: string;
}

export interface UpdateSurveyLinkInput extends SurveyLinkSettings {
  readonly is_active?: boolean | undefined;
  readonly daily_cap?: number | undefined;
}

export const INTAKE_STATUSES = ['new', 'adopted', 'rejected'] as const;
export type IntakeStatus = (typeof INTAKE_STATUSES)[number];
export type IntakeStatusFilter = IntakeStatus | 'all';

interface ClientReference {
  readonly client_id: string;
  readonly contract_id: string;
}

/** One filled-in public form. */
export interface IntakeSubmission {
  readonly id: string;
  readonly link_id: string;
  readonly link_label: string;
  /** Empty when the link assigns nobody; absent when the server doesn't say. */
  readonly link_assign_trainer_ids?: readonly string[];
  readonly survey_id: string;
  readonly survey_name: string;
  readonly first_name: string;
  readonly last_name: string;
  readonly email: string;
  readonly phone: string | null;
  readonly lang: string;
  readonly status: IntakeStatus;
  readonly created_at: string;
  readonly duration_ms: number;
  /** When the server deletes it; null once it is adopted. */
  readonly purge_at: string | null;
  /** The client of the company who this person seems to be. */
  readonly match: (ClientReference & { readonly client_name: string }) | null;
  readonly adopted: (ClientReference & { readonly at: string; readonly by: string }) | null;
  readonly invitation: {
    readonly id: string;
    readonly status: 'pending' | 'accepted' | 'expired' | 'revoked';
    readonly expires_at: string;
    readonly email_sent_at: string | null;
  } | null;
  /** Open submissions with this address, this one included. */
  readonly same_email_count?: number | null;
}

export interface IntakeConsent {
  readonly version: string;
  readonly accepted_at: string;
}

export interface IntakeSubmissionDetail extends IntakeSubmission {
  /** The form as the person saw it, not the template's current one. */
  readonly configuration_snapshot: unknown;
  /** By question name. */
  readonly answers: UnknownRecord;
  readonly consent: { readonly privacy: IntakeConsent; readonly health: IntakeConsent };
}

export interface IntakeListQuery {
  readonly status?: IntakeStatus | undefined;
  readonly cursor?: string | undefined;
  readonly limit?: number | undefined;
}

export interface IntakeSubmissionPage {
  readonly items: readonly IntakeSubmission[];
  /** Absent on the last page. */
  readonly cursor?: string;
}

export interface IntakeAdoptInput {
  readonly mode: 'new' | 'existing';
  /** Only in mode `existing`. */
  readonly client_contract_id?: string | undefined;
  readonly assign_trainer_ids?: readonly string[] | undefined;
  readonly contract_title?: string | undefined;
  readonly send_invitation: boolean;
  readonly invitation_message?: string | undefined;
  /** A first chat message to the client. */
  readonly first_message?: string | undefined;
  readonly copy_phone: boolean;
}

export interface IntakeAdoptResult extends ClientReference {
  readonly metrics_written: number;
  readonly invitation_id: string | null;
  readonly conversation_id: string | null;
  readonly sync_rows?: Readonly<Record<string, readonly unknown[]>>;
}

/** What every public form of the company shows. An empty text means "not set". */
export interface CompanyIntakeSettings {
  readonly privacy_url: string;
  readonly imprint_url: string;
  readonly reply_note: string;
  /** Two letters, for reading national phone numbers; empty: the country of the company. */
  readonly default_country: string;
}
