import { wordsFor } from './names-by-text';

/** What a user calls the records of each table: the words of the screens that show them. */
export const tableWords = wordsFor({
  // People and the company.
  'desktopNav.company': 'companies',
  'clients.onboarding.steps.profile': 'profiles',
  'admin.common.role': 'user_company_roles',
  'tables.supervisor': 'manager_trainer_assignments',
  'tables.trainerAssignment': 'client_trainer_assignments',
  'tables.substitution': 'trainer_substitutions',
  'clients.panels.contract': 'client_contracts',
  'clients.featureSettings.clientGroup': 'client_groups client_group_memberships',
  'clients.panels.profileData': 'custom_field_definitions custom_field_values',

  // A client's care.
  'clients.notes.content': 'client_notes',
  'clients.domains.goals.col.goal': 'client_goals',
  'clients.goals.milestoneDescPlaceholder': 'goal_milestones',
  'phases.picker.label': 'phases',
  'workouts.overrides.title': 'day_overrides',
  'clients.panels.dashboardSettings': 'client_dashboard_settings',
  'common.metric': `metric_entries client_metric_settings progress_metrics
    progress_metric_translations`,
  'nav.analytics': 'client_analytics',
  'clients.panels.cycleTracking': 'cycle_periods cycle_logs cycle_settings',
  'surveys.form.file': 'file_uploads media_items entity_media task_attachments',

  // Training.
  'search.entityLabel.workout_template': 'workout_templates',
  'ai.actions.workout_plan': 'workout_plans',
  'clients.calendar.category.workout': 'workouts',
  'search.entityLabel.exercise': `exercises workout_exercises exercise_translations
    exercise_alternatives company_exercise_library user_favorite_exercises`,
  'ai.actions.progression_rule': 'progression_rules',
  'tables.program': 'client_plan_instances',
  'workouts.equipmentVariant.label': 'equipment equipment_variants exercise_equipment',
  'supplements.editor.brand': 'brands exercise_brands',
  'workouts.session.workoutSession': `workout_sessions workout_session_exercises
    workout_session_sets`,
  'workouts.swaps.title': 'exercise_swap_logs',
  'search.entityLabel.activity': 'external_workouts',

  // Nutrition, supplements and habits.
  'search.entityLabel.nutrition_template': 'nutrition_templates',
  'ai.actions.nutrition_plan': 'nutrition_plans',
  'clients.panels.nutritionDiary': 'nutrition_entries',
  'clients.panels.mealSchedule': 'meal_schedules',
  'aiChat.views.recipe': 'company_recipes',
  'aiChat.views.food_library': 'pantry_items',
  'search.entityLabel.supplement_template': 'supplement_templates',
  'ai.actions.supplement_plan': 'supplement_plans',
  'ai.actions.supplement_item': 'supplement_template_items supplement_plan_items',
  'clients.panels.supplementHistory': 'supplement_completions',
  'clients.domains.habits.habitCol': 'habits habit_completions',
  'habits.list.title': 'company_habit_templates',

  // Surveys, tasks, courses and messages.
  'search.entityLabel.survey': 'surveys survey_responses survey_completions',
  'search.entityLabel.task': 'tasks task_assignments',
  'tasks.detail.comments': 'task_comments',
  'tasks.detail.dependencies': 'task_dependencies',
  'tasks.sidebar.templatesTabTitle': 'task_templates',
  'tasks.reports.generator': 'task_generators trigger_client_overrides',
  'tasks.detail.epic': 'epics',
  'tasks.board.smartList': 'smart_lists',
  'kb.assignments.course': 'kb_courses kb_modules kb_lessons kb_progress kb_assignments',
  'clients.notes.category': 'kb_categories',
  'aiChat.conversation': 'chat_conversations chat_conversation_participants',
  'ai.actions.message': 'chat_messages chat_message_reactions chat_message_read_receipts',
  'nav.notifications': 'notifications',
});
