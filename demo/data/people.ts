import type { Client, DataSink, DemoSize, People, StaffMember } from './demo-data';
import { mailName, type PersonName, personName } from './names';
import { between, pick, type Seed } from './seed';

const DOMAIN = 'nordhang.example';

const COMPANY = {
  name: 'Nordhang Coaching',
  email: `hallo@${DOMAIN}`,
  phone: '+49 40 555 0140',
  website: `https://www.${DOMAIN}`,
  company_type: 'GmbH',
  address_street: 'Am Sandtor 12',
  address_city: 'Hamburg',
  address_postal_code: '20457',
  address_country: 'DE',
  owner_first_name: 'Katharina',
  owner_last_name: 'Lindner',
  allow_client_contacts: true,
  data_processing_agreement_signed: true,
} as const;

interface StaffEntry extends PersonName {
  readonly role: StaffMember['role'];
  readonly title: string;
}

const LEADERS: readonly [StaffEntry, StaffEntry] = [
  { role: 'owner', first: 'Katharina', last: 'Lindner', gender: 'female', title: 'Inhaberin' },
  { role: 'manager', first: 'Jonas', last: 'Brandt', gender: 'male', title: 'Teamleitung' },
];

const TRAINERS: readonly StaffEntry[] = [
  { role: 'trainer', first: 'Miriam', last: 'Vogt', gender: 'female', title: 'Krafttraining' },
  { role: 'trainer', first: 'Emre', last: 'Demir', gender: 'male', title: 'Ausdauer und Lauf' },
  { role: 'trainer', first: 'Sofia', last: 'Moreau', gender: 'female', title: 'Ernährung' },
  { role: 'trainer', first: 'Till', last: 'Hagemann', gender: 'male', title: 'Reha und Rücken' },
];

const GROUPS = [
  {
    name: 'Kraftaufbau',
    abbreviation: 'KA',
    color: '#6366f1',
    description: 'Zwölf Wochen Grundlagen',
  },
  {
    name: 'Laufgruppe Elbe',
    abbreviation: 'LE',
    color: '#22c55e',
    description: 'Halbmarathon im Herbst',
  },
  {
    name: 'Gesunder Rücken',
    abbreviation: 'GR',
    color: '#14b8a6',
    description: 'Beweglichkeit und Rumpf',
  },
  {
    name: 'Wettkampf',
    abbreviation: 'WK',
    color: '#f97316',
    description: 'Vorbereitung mit engem Takt',
  },
] as const;

const TITLES = [
  'Einzelcoaching',
  'Online-Coaching',
  'Premium 12 Monate',
  'Ernährung und Training',
] as const;
const CITIES = ['Hamburg', 'Lübeck', 'Bremen', 'Kiel', 'Berlin', 'Wien', 'Zürich'] as const;

/** The company with everybody in it, who looks after whom, and the groups of clients. */
export function addPeople(seed: Seed, size: DemoSize, sink: DataSink): People {
  const companyId = seed.id('company');
  sink.add('companies', { id: companyId, ...COMPANY }, seed.instant(-900));

  const entries = [
    ...LEADERS,
    ...Array.from({ length: size.trainers }, (_, i) => trainerEntry(seed, i)),
  ];
  const staff = entries.map((entry, index) => addStaff(seed, sink, companyId, entry, index));
  const [owner, manager, ...trainers] = staff.map(({ member }) => member);
  if (!owner || !manager) throw new Error('A company needs its leaders');
  for (const trainer of trainers) {
    const id = seed.id('manager-assignment', trainer.id);
    const row = { id, company_id: companyId, manager_id: manager.id, trainer_id: trainer.id };
    sink.add(
      'manager_trainer_assignments',
      { ...row, assigned_at: seed.instant(-700) },
      seed.instant(-700),
    );
  }

  const clients = Array.from({ length: size.clients }, (_, index) =>
    addClient(seed, sink, { companyId, owner, trainers }, index),
  );
  addGroups(seed, sink, companyId, trainers, clients);
  const [first] = clients;
  const guest = first && {
    userId: first.id,
    role: 'client',
    email: `client@${DOMAIN}`,
    roles: ['client'],
    companyId,
    name: first.name,
  };
  const accounts = [...staff.map(({ account }) => account), ...(guest ? [guest] : [])];
  return { companyId, owner, manager, trainers, clients, accounts };
}

function trainerEntry(seed: Seed, index: number): StaffEntry {
  const known = TRAINERS[index];
  if (known) return known;
  return { role: 'trainer', title: 'Training', ...personName(seed.dice('trainer', index)) };
}

const profile = ({ first, last, gender }: PersonName, email: string) => ({
  first_name: first,
  last_name: last,
  full_name: `${first} ${last}`,
  gender,
  email,
  unit_system: 'metric',
  timezone: 'Europe/Berlin',
  show_unverified_foods: false,
  profile_completed: true,
  email_verified: true,
});

function addStaff(seed: Seed, sink: DataSink, companyId: string, entry: StaffEntry, index: number) {
  const { role, title, first, last } = entry;
  const userId = seed.id('staff', index);
  // The first of a role signs in as `owner`, `manager` or `trainer`, the next as `trainer2`.
  const place = index - LEADERS.length + 1;
  const email = `${role}${place > 1 ? place : ''}@${DOMAIN}`;
  const since = seed.instant(-880 + index * 40);
  const name = `${first} ${last}`;
  sink.add(
    'profiles',
    {
      id: userId,
      company_id: companyId,
      ...profile(entry, email),
      job_title: title,
      language: 'de',
      account_type: 'coach',
      is_coach: true,
      visible_to_clients: true,
    },
    since,
  );
  const roleId = seed.id('role', userId);
  sink.add(
    'user_company_roles',
    { id: roleId, user_id: userId, company_id: companyId, role },
    since,
  );
  return {
    member: { id: userId, role, name } satisfies StaffMember,
    account: { userId, email, role, roles: [role], companyId, name },
  };
}

/** When a contract runs, in days from today. Most are active, and some of those end soon. */
function contractSpan(seed: Seed, index: number) {
  const dice = seed.dice('contract', index);
  const kind = index % 10;
  if (kind === 7) return { status: 'pending', start: between(dice, 3, 25), months: 6 };
  if (kind === 9) return { status: 'inactive', start: -between(dice, 400, 700), months: 12 };
  if (index === 8) return { status: 'terminated', start: -200, months: 5 };
  // Ends 3 to 28 days from now, after a full half-year.
  if (kind === 4) return { status: 'active', start: between(dice, 3, 28) - 182, months: 6 };
  return { status: 'active', start: -between(dice, 20, 240), months: 12 };
}

interface Team {
  readonly companyId: string;
  readonly owner: StaffMember;
  readonly trainers: readonly StaffMember[];
}

function addClient(seed: Seed, sink: DataSink, team: Team, index: number): Client {
  const { companyId, owner, trainers } = team;
  const dice = seed.dice('client', index);
  const person = personName(dice);
  const id = seed.id('client', index);
  const name = `${person.first} ${person.last}`;
  const { status, start, months } = contractSpan(seed, index);
  const joined = Math.min(start, -1);
  const at = seed.instant(joined, 9, index % 60);
  const trainerId = trainers[index % trainers.length]?.id ?? owner.id;

  sink.add(
    'profiles',
    {
      id,
      company_id: companyId,
      ...profile(person, `${mailName(person)}${index + 1}@mail.example`),
      phone: `+49 170 555 ${String(1000 + index).slice(-4)}`,
      address_city: pick(dice, CITIES),
      address_country: 'DE',
      date_of_birth: `${between(dice, 1958, 2004)}-${two(between(dice, 1, 12))}-${two(between(dice, 1, 28))}`,
      height_cm: between(dice, 158, 194),
      weight_kg: between(dice, 54, 104),
      fitness_level: pick(dice, ['beginner', 'intermediate', 'advanced']),
      language: 'de',
      account_type: 'client',
    },
    at,
  );
  const contractId = seed.id('contract', index);
  sink.add(
    'client_contracts',
    {
      id: contractId,
      company_id: companyId,
      client_id: id,
      title: pick(dice, TITLES),
      status,
      contract_number: `NC-${String(1001 + index)}`,
      start_date: seed.day(start),
      end_date: seed.day(start + Math.round(months * 30.4) - 1),
      created_by: owner.id,
    },
    at,
  );
  sink.add(
    'client_trainer_assignments',
    {
      id: seed.id('assignment', index),
      company_id: companyId,
      client_contract_id: contractId,
      trainer_id: trainerId,
      assigned_at: at,
    },
    at,
  );
  return { id, name, gender: person.gender, contractId, trainerId, active: status === 'active' };
}

function addGroups(
  seed: Seed,
  sink: DataSink,
  companyId: string,
  trainers: readonly StaffMember[],
  clients: readonly Client[],
): void {
  for (const [index, group] of GROUPS.entries()) {
    const id = seed.id('group', index);
    const row = {
      id,
      company_id: companyId,
      ...group,
      default_trainer_id: trainers[index]?.id ?? null,
    };
    sink.add('client_groups', { ...row, feature_settings: {} }, seed.instant(-300 + index));
  }
  for (const [index, client] of clients.entries()) {
    // Every third client trains without a group.
    if (index % 3 === 2) continue;
    const id = seed.id('membership', client.id);
    const group_id = seed.id('group', index % GROUPS.length);
    const row = { id, company_id: companyId, group_id, client_id: client.id };
    sink.add('client_group_memberships', row, seed.instant(-100, 10, index % 60));
  }
}

const two = (value: number) => String(value).padStart(2, '0');
