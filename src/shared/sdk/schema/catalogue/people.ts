import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** The company, its people and who looks after whom. */
export const people = {
  profiles: {
    columns: {
      uuid: 'company_id default_gym_id',
      text: `unit_system! email first_name last_name full_name avatar_url phone gender job_title
        department bio timezone language address_street address_city address_state
        address_postal_code address_country emergency_contact_name emergency_contact_phone
        emergency_contact_relationship place account_type hr_max_source hr_rest_manual_source
        lthr_source threshold_pace_s_per_km_source title:100 social_instagram:100 social_tiktok:100
        social_youtube:100 company:200 gym_name:200 username:50 fitness_level:20
        preferred_training_time:20 availability_status:20 display_currency:3 food_market_country:2`,
      day: 'date_of_birth',
      instant: `privacy_policy_accepted_at last_login_at last_username_change_at
        reliability_last_calculated_at last_health_sync_at last_chat_seen_at hr_max_set_at
        hr_rest_manual_set_at lthr_set_at threshold_pace_s_per_km_set_at`,
      number: `training_frequency years_training reliability_score token_epoch hr_max hr_rest_manual
        lthr threshold_pace_s_per_km`,
      decimal: 'height_cm weight_kg',
      boolean: `show_unverified_foods! privacy_policy_accepted marketing_consent
        data_retention_consent profile_completed email_verified phone_verified
        notification_email_enabled notification_sms_enabled notification_push_enabled
        visible_to_clients is_coach is_looking_for_coach username_generated is_creator_verified`,
      list: 'fitness_goals fitness_interests certifications languages hr_zone_boundaries',
    },
    texts: 'email phone bio address_street',
    together: 'emergency_contact_name emergency_contact_phone emergency_contact_relationship',
    computed: 'full_name',
    hidden: 'password_hash',
    access: access.register,
  },
  companies: {
    columns: {
      text: `name email phone website logo_url company_type address_street address_city
        address_state address_postal_code owner_first_name owner_last_name`,
      instant: 'privacy_policy_accepted_at',
      // Numbers, flags or their texts, depending on the company's age.
      json: `address_country company_registration_number tax_number vat_number
        allow_client_contacts data_processing_agreement_signed`,
    },
    access: access.register,
  },
  user_company_roles: {
    columns: { uuid: 'user_id company_id created_by', text: 'role' },
    access: access.ledPublic,
    indexes: ['company_id role'],
  },
  manager_trainer_assignments: {
    columns: { uuid: 'manager_id trainer_id company_id created_by', instant: 'assigned_at' },
    access: access.owned,
  },
  client_trainer_assignments: {
    columns: {
      uuid: 'client_contract_id trainer_id company_id created_by',
      instant: 'assigned_at',
    },
    access: access.ledPublic,
    indexes: ['trainer_id', 'company_id'],
    scope: { contract: 'client_contract_id' },
  },
  trainer_substitutions: {
    columns: {
      uuid: 'company_id absent_trainer_id substitute_trainer_id created_by',
      text: 'status reason notes',
      instant: 'starts_at ends_at',
    },
    words: { status: ['active', 'cancelled'] },
    together: 'starts_at ends_at',
    access: access.led,
  },
  client_contracts: {
    columns: {
      uuid: 'company_id client_id renewed_from_id created_by',
      text: 'title status contract_number notes',
      day: 'start_date end_date',
      instant: 'started_at ended_at signed_at renewed_at',
      boolean: 'auto_renew',
    },
    words: { status: ['active', 'pending', 'inactive', 'terminated', 'archived', 'paused'] },
    texts: 'notes',
    together: 'start_date end_date',
    since: { ended_at: 'status' },
    access: access.ledPublic,
    indexes: ['company_id'],
    scope: { client: 'client_id' },
  },
  client_group_memberships: {
    columns: { uuid: 'group_id client_id company_id created_by' },
    access: access.led,
    indexes: ['company_id'],
    scope: { client: 'client_id' },
  },
  client_groups: {
    columns: {
      uuid: 'company_id default_trainer_id created_by',
      text: 'name color description abbreviation image_url',
      json: 'feature_settings',
    },
    documents: 'feature_settings',
    texts: 'name abbreviation description',
    access: access.led,
    silos: ['staff'],
  },
} as const satisfies Record<string, TableDefinition>;
