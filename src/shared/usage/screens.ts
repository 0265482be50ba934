/**
 * Collects the closed set of screen names that a desktop report may give. The groups are joined
 * into one list, from which both the `UsageScreen` type and the catalogue's screen entries are
 * derived, so a name added to a group reaches the compile-time and the runtime check together.
 * Grouping has no effect on the result, as the catalogue turns each name into a key of one flat
 * object.
 */
const BOOT = ['auth', 'initial_sync', 'other'] as const;

/**
 * 'coach_tour' is also the name of a flow. The two don't clash, since screens and flows are looked
 * up in separate catalogues.
 */
const OVERLAYS = ['command_palette', 'global_search', 'coach_tour', 'plan_dictation'] as const;

const CLIENT_SECTIONS = ['client_detail_overview', 'client_detail_planning', 'client_detail_history', 'client_detail_profile'] as const;

const SETTINGS_SECTIONS = ['settings', 'settings_ai', 'account', 'settings_notifications', 'settings_appearance', 'settings_language', 'settings_sync', 'settings_features', 'settings_keyboard', 'settings_automation_rules', 'alert_rules', 'settings_about', 'custom_fields'] as const;

/** Tabs that the catalogue knows by another name than their type. */
const RENAMED_TABS = ['home', 'plan_editor', 'training_template_editor', 'nutrition_templates'] as const;

/** All other tabs: the type with underscores. */
const TABS = ['notifications', 'help', 'client_list', 'staff_substitutions', 'workout_template_list', 'program_studio', 'workout_session', 'exercise_library', 'activity_catalog', 'nutrition_template_list', 'nutrition_template', 'nutrition_plan', 'food_database', 'recipes', 'recipe', 'supplement_template_list', 'supplement_template', 'supplement_plan', 'habit_template_list', 'habit_template', 'phase_template_list', 'phase_template', 'survey_list', 'survey_builder', 'survey_responses', 'intake_inbox', 'kb_browser', 'task_board', 'task_detail', 'task_templates', 'task_epics', 'task_generators', 'task_smart_lists', 'task_timeline', 'task_reports', 'task_custom_fields', 'chat_inbox', 'chat_conversation', 'chat_new', 'chat_create_group', 'chat_broadcast', 'analytics_portfolio', 'analytics_client', 'analytics_exercise', 'analytics_cohort', 'analytics_funnel', 'analytics_churn', 'analytics_staff', 'analytics_team_activity', 'analytics_volume', 'analytics_prs', 'analytics_engagement', 'analytics_revenue', 'analytics_communication', 'analytics_surveys', 'goals_rollup', 'goals_timeline', 'contract_detail', 'contract_templates', 'contract_renewals', 'admin_overview', 'admin_company', 'admin_members', 'admin_invitations', 'admin_contracts', 'admin_payments', 'admin_privacy', 'admin_audit', 'admin_recycle_bin', 'admin_client_groups'] as const;

/**
 * Each group needs its own `as const`: a single one widened to `string[]` would make `UsageScreen`
 * plain `string`.
 */
export const DESKTOP_USAGE_SCREENS = [...BOOT, ...OVERLAYS, ...CLIENT_SECTIONS, ...SETTINGS_SECTIONS, ...RENAMED_TABS, ...TABS] as const;

export type UsageScreen = (typeof DESKTOP_USAGE_SCREENS)[number];
