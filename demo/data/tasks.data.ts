/*
 * Fills the staff's task area: epics, templates, saved lists, custom fields, 48 tasks and the
 * generators. Rows find one another by computing an id again from the same parts, not by passing
 * objects around, so both places must use the same parts. Title, status, client and dates of a
 * task come from its dice, while its index decides whether it has a comment, a file, field values
 * or a dependency. `addTask` draws the values and hands on what `addTaskRecords` needs for those
 * extra rows.
 */
import type { DataContext } from './demo-data';
import { between, pick } from './seed';
import { addTaskGenerators } from './task-generators';

const TASKS = [
  ['Nächsten Block planen', 'high'],
  ['Technikvideo ansehen', 'medium'],
  ['Ernährung besprechen', 'medium'],
  ['Vertrag verlängern', 'critical'],
  ['Zielgespräch vorbereiten', 'high'],
  ['Blutwerte nachfragen', 'low'],
  ['Geburtstagsgruß schicken', 'low'],
  ['Leistungstest auswerten', 'medium'],
] as const;

const STATUSES = ['todo', 'todo', 'in_progress', 'review', 'blocked', 'done', 'done', 'cancelled'];

/**
 * The completed epic has to stay third: unfinished tasks choose with `index % 2` and so reach only
 * the first two.
 */
const EPICS = [
  ['Neue Gruppen im Frühjahr', 'active'],
  ['Umzug ins zweite Studio', 'active'],
  ['Datenschutz aufräumen', 'completed'],
] as const;

const TEMPLATES = [
  ['Erstgespräch', 'Onboarding', 'high'],
  ['Monatsgespräch', 'Betreuung', 'medium'],
  ['Vertrag läuft aus', 'Verwaltung', 'critical'],
] as const;

const COMMENTS = [
  'Ist vorbereitet, es fehlt nur noch der Termin.',
  'Habe ich heute nachgefasst.',
  'Kannst du das bitte übernehmen?',
];

/** Key, name, type, and the value on the tasks that have one; the date is their due day. */
const FIELDS = [
  ['contact', 'Ansprechperson', 'text', 'Empfang'],
  ['cost', 'Kosten in Euro', 'number', 45],
  ['follow_up', 'Wiedervorlage', 'date', null],
  ['billable', 'Abrechenbar', 'boolean', true],
  ['channel', 'Kontaktweg', 'select', 'Telefon'],
] as const;

/** The staff's own work: overdue, due and done, with what creates it. */
export function fill(context: DataContext): void {
  addEpics(context);
  addTemplates(context);
  addSmartLists(context);
  addTrainingPlace(context);
  addTaskFields(context);
  for (let index = 0; index < 48; index += 1) addTask(context, index);
  addTaskGenerators(context);
}

/**
 * Wraps around, so a task index can be passed as it is: 5 gives epic 2.
 */
const epicId = ({ seed }: DataContext, index: number) => seed.id('epic', index % EPICS.length);

function addEpics(context: DataContext): void {
  const { seed, add, people } = context;
  // The spans get shorter with the index: days -40 to 30, -35 to 5 and -30 to -20. Only the
  // completed epic has already ended.
  for (const [index, [title, status]] of EPICS.entries()) {
    add(
      'epics',
      {
        id: epicId(context, index),
        title,
        status,
        description: '',
        creator_id: people.manager.id,
        start_date: seed.day(-40 + index * 5),
        end_date: seed.day(30 - index * 25),
      },
      seed.instant(-40),
    );
  }
}

function addTask(context: DataContext, index: number): void {
  const { seed, add, people } = context;
  // Each task has its own dice, so a further draw in one leaves the other tasks as they are.
  const dice = seed.dice('task', index);
  const [title, priority] = pick(dice, TASKS);
  const status = pick(dice, STATUSES);
  // Drawn from the active clients only. At least one is needed, because the title and the
  // assignment read its fields.
  const client = pick(
    dice,
    people.clients.filter(({ active }) => active),
  );
  const done = status === 'done';
  // Tasks 6, 17, 28 and 39 have neither a due date nor a start date.
  const isDated = index % 11 !== 6;
  const id = seed.id('task', index);
  const created = -between(dice, 8, 40);
  // Finished tasks carry the time of completion, the others that of creation. Creation lies at
  // least 8 days back and completion at most 7, so no task is finished before it exists.
  const at = done ? seed.instant(-between(dice, 0, 7), 15) : seed.instant(created, 9);
  const dueIn = between(dice, -9, 14);
  const due = seed.day(dueIn);
  // `created_at` is given separately because `at` is later for finished tasks. The start lies 2 to
  // 8 days before the due day: due in 5 days with index 9 means a start in 5 - 2 - 2 = 1 day.
  add(
    'tasks',
    {
      id,
      created_at: seed.instant(created, 9),
      title: `${title}: ${client.name}`,
      description: '',
      status,
      priority,
      task_scope: index % 3 === 0 ? 'company_wide' : 'personal',
      due_date: isDated ? due : null,
      start_date: isDated ? seed.day(dueIn - 2 - (index % 7)) : null,
      completed_at: done ? at : null,
      estimated_time_minutes: between(dice, 1, 6) * 15,
      is_automated: false,
      tags: index % 4 === 0 ? ['telefon'] : [],
      creator_id: people.manager.id,
      client_id: client.id,
      // Only finished tasks belong to the completed epic.
      epic_id: index % 4 === 3 ? null : epicId(context, done ? index : index % 2),
    },
    at,
  );
  // The comment is drawn for each task, though only every third one stores it.
  addTaskRecords(context, index, {
    id,
    at,
    due,
    comment: pick(dice, COMMENTS),
    by: client.trainerId,
  });
}

/** Whom a task is assigned to, and what only some tasks have. */
function addTaskRecords(
  { seed, add }: DataContext,
  index: number,
  task: Readonly<Record<'id' | 'at' | 'due' | 'comment' | 'by', string>>,
): void {
  // The client's trainer is assignee, comment author and uploader in one.
  const { id: task_id, at, due, by } = task;
  const assignment = { task_id, assignee_id: by, assigned_at: at };
  add('task_assignments', { id: seed.id('task-assignee', index), ...assignment }, at);
  if (index % 3 === 1) {
    const comment = {
      task_id,
      author_id: by,
      content: task.comment,
      is_edited: false,
      mentioned_user_ids: [],
    };
    add('task_comments', { id: seed.id('task-comment', index), ...comment }, at);
  }
  // Every sixth task, starting with the first, has a file and a value for each custom field. The
  // size grows with the index: task 6 gets 48,000 * 7 = 336,000 bytes.
  if (index % 6 === 0) {
    const file = {
      task_id,
      filename: 'Gesprächsnotizen.pdf',
      mime_type: 'application/pdf',
      file_size: 48_000 * (index + 1),
      uploaded_by: by,
      uploaded_at: at,
    };
    add('task_attachments', { id: seed.id('task-file', index), ...file }, at);
    for (const [key, , , value] of FIELDS) {
      // `??` replaces only the null of the date field with the due day. With `||`, a value of 0 or
      // false would be lost as well.
      const field = {
        field_definition_id: seed.id('task-field', key),
        task_id,
        value: value ?? due,
      };
      add('custom_field_values', { id: seed.id('task-value', index, key), ...field }, at);
    }
  }
  // Tasks 11, 23, 35 and 47 each wait for the one before. The lowest index is 11, so the task
  // before it has always been added by then.
  if (index % 12 === 11) {
    const link = {
      task_id,
      depends_on_task_id: seed.id('task', index - 1),
      dependency_type: 'blocks',
    };
    add('task_dependencies', { id: seed.id('task-link', index), ...link }, at);
  }
}

function addTaskFields({ seed, add, people }: DataContext): void {
  // The id comes from the key, just as in `addTaskRecords`, which is how values find their
  // definition. The sample value of the select field has to be one of the options given here.
  for (const [index, [key, name, field_type]] of FIELDS.entries()) {
    const definition = {
      id: seed.id('task-field', key),
      key,
      name,
      field_type,
      description: '',
      applies_to: key === 'cost' ? ['task', 'epic'] : ['task'],
      options: field_type === 'select' ? ['Telefon', 'Chat', 'Vor Ort'] : [],
      order_index: 10 + index,
      is_required: false,
      is_visible: true,
      organization_id: people.companyId,
      created_by: people.owner.id,
    };
    add('custom_field_definitions', definition, seed.instant(-120));
  }
}

function addTemplates({ seed, add, people }: DataContext): void {
  const at = seed.instant(-120);
  const { companyId: organization_id } = people;
  for (const [name, category, default_priority] of TEMPLATES) {
    const id = seed.id('task-template', name);
    add(
      'task_templates',
      {
        id,
        organization_id,
        created_by: people.owner.id,
        name,
        title_template: name,
        category,
        default_priority,
        description: '',
        default_status: 'todo',
        tags: [],
        is_public: true,
        usage_count: 4,
        version: 1,
      },
      at,
    );
  }
}

function addSmartLists({ seed, add, people }: DataContext): void {
  const at = seed.instant(-120);
  const criteria = { status: ['todo', 'in_progress'], overdue: true };
  // The first list belongs to the owner and is shared, the second to the manager and is private.
  // Their ids have no index, so each kind can exist only once.
  add(
    'smart_lists',
    {
      id: seed.id('smart-list'),
      creator_id: people.owner.id,
      name: 'Überfällig',
      description: '',
      is_shared: true,
      filter_criteria: criteria,
    },
    at,
  );
  add(
    'smart_lists',
    {
      id: seed.id('own-smart-list'),
      creator_id: people.manager.id,
      name: 'Meine dringenden',
      description: '',
      is_shared: false,
      filter_criteria: { priority: 'critical' },
    },
    at,
  );
}

/** A custom field of the clients, and its value for the first of them. */
function addTrainingPlace({ seed, add, people }: DataContext): void {
  const at = seed.instant(-120);
  // The options are kept at hand because the values below are taken from them. Position 0 puts
  // this field ahead of the task fields, which start at 10.
  const use = { applies_to: ['client'], options: ['Studio', 'Zuhause', 'Draußen'], order_index: 0 };
  const fieldId = seed.id('custom-field');
  add(
    'custom_field_definitions',
    {
      id: fieldId,
      name: 'Trainingsort',
      key: 'training_place',
      description: '',
      field_type: 'select',
      ...use,
      is_required: false,
      is_visible: true,
      organization_id: people.companyId,
      created_by: people.owner.id,
    },
    at,
  );
  for (const [index, client] of people.clients.slice(0, 20).entries()) {
    // Goes round the options, so the value is always a valid one: the client with index 4 gets 4 %
    // 3 = 1, Zuhause.
    const value = use.options[index % use.options.length];
    add(
      'custom_field_values',
      {
        id: seed.id('custom-value', index),
        field_definition_id: fieldId,
        client_id: client.id,
        value,
      },
      at,
    );
  }
}
