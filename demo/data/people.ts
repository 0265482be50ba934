/*
 * Builds the company, its staff and its clients, and returns the `People` object that the other
 * data modules work from. Staff come first, because clients need a trainer and contracts need the
 * owner as creator. A client's index in the roster decides nearly everything special about them:
 * contract span, thresholds, time zone and health sync. Rows go out through `add` along the way,
 * while the returned members and accounts carry the ids needed to refer to them.
 */
import { twoDigits } from '@shared/text/clock-text';
import type { AddRow, Client, DemoSize, People, StaffMember } from './demo-data';
import { addEarlierContracts, RENEWED_AHEAD, RENEWED_ON } from './earlier-contracts';
import { freshName, fullName, mailName, type PersonName } from './names';
import { clientHasPortrait, portraitAddress } from './portraits';
import { between, pick, type Seed } from './seed';

/**
 * Names under `.example` are reserved, so no message to these addresses can reach a real mailbox.
 */
const DOMAIN = 'nordhang.example';

/**
 * The owner's name is repeated from `OWNER` below; change both together.
 */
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
};

interface StaffEntry extends PersonName {
  readonly role: StaffMember['role'];
  readonly title: string;
}

const OWNER: StaffEntry = {
  role: 'owner',
  first: 'Katharina',
  last: 'Lindner',
  gender: 'female',
  title: 'Inhaberin',
};

const MANAGER: StaffEntry = {
  role: 'manager',
  first: 'Jonas',
  last: 'Brandt',
  gender: 'male',
  title: 'Teamleitung',
};

/**
 * Role and title come from `MANAGER`; the spread has to stand first so that the name and gender
 * after it win.
 */
const SECOND_MANAGER: StaffEntry = {
  ...MANAGER,
  first: 'Henrike',
  last: 'Paulsen',
  gender: 'female',
};

/**
 * Taken in order: a small company hires only the first few, and a larger one fills up with
 * invented names after the fourth.
 */
const TRAINERS: readonly Omit<StaffEntry, 'role'>[] = [
  { first: 'Miriam', last: 'Vogt', gender: 'female', title: 'Krafttraining' },
  { first: 'Emre', last: 'Demir', gender: 'male', title: 'Ausdauer und Lauf' },
  { first: 'Sofia', last: 'Moreau', gender: 'female', title: 'Ernährung' },
  { first: 'Till', last: 'Hagemann', gender: 'male', title: 'Reha und Rücken' },
];

/** The clients with a full history; both belong to the first trainer. */
const FEATURED: readonly PersonName[] = [
  { first: 'Felix', last: 'Seidel', gender: 'male' },
  { first: 'Aylin', last: 'Krämer', gender: 'female' },
];

const CONTRACT_TITLES = [
  'Einzelcoaching',
  'Online-Coaching',
  'Premium 12 Monate',
  'Ernährung und Training',
] as const;
/**
 * Hamburg stands twice to be drawn more often. City and country form a pair so that a single draw
 * keeps them consistent.
 */
const CITIES = [
  ['Hamburg', 'DE'],
  ['Hamburg', 'DE'],
  ['Lübeck', 'DE'],
  ['Bremen', 'DE'],
  ['Kiel', 'DE'],
  ['Berlin', 'DE'],
  ['Wien', 'AT'],
  ['Zürich', 'CH'],
] as const;

/** The company with everybody in it, and who looks after whom. */
export function addPeople(seed: Seed, size: DemoSize, companyId: string, add: AddRow): People {
  add('companies', { id: companyId, ...COMPANY }, seed.instant(-900));
  const staffed = (entry: StaffEntry, place = 1) => addStaff(seed, add, companyId, entry, place);
  // All fixed names are reserved, even of people this size leaves out, before the first name is
  // invented. Trainers and clients share the set.
  const taken = new Set([OWNER, MANAGER, SECOND_MANAGER, ...TRAINERS, ...FEATURED].map(fullName));
  const owner = staffed(OWNER);
  const manager = staffed(MANAGER);
  const second = size.content ? staffed(SECOND_MANAGER, 2) : undefined;
  const trainers = Array.from({ length: size.trainers }, (_, index) => {
    // Beyond the fixed list the title is plain `Training`, and the name comes from dice of the
    // trainer's own.
    const person = TRAINERS[index] ?? {
      title: 'Training',
      ...freshName(seed.dice('staff', index), taken),
    };
    return staffed({ role: 'trainer', ...person }, index + 1);
  });
  for (const [index, { member }] of trainers.entries()) {
    // The second manager leads the later half: of four trainers, indexes 2 and 3; of five, indexes
    // 3 and 4. Without her, everybody reports to the first manager.
    const lead = second && index >= trainers.length / 2 ? second : manager;
    const at = seed.instant(-700);
    add(
      'manager_trainer_assignments',
      {
        id: seed.id('manager-of', member.id),
        manager_id: lead.member.id,
        trainer_id: member.id,
        assigned_at: at,
      },
      at,
    );
  }

  const team = trainers.map(({ member }) => member);
  const clients = Array.from({ length: size.clients }, (_, index) => {
    const name = FEATURED[index] ?? freshName(seed.dice('client-name', index), taken);
    // The rest are dealt out in turn: with four trainers, client 2 goes to the third and client 4
    // to the first. With no trainers the lookup yields undefined, also for the remainder by zero,
    // and the owner steps in.
    const trainer = team[index < FEATURED.length ? 0 : index % team.length] ?? owner.member;
    const hasPortrait = size.content && clientHasPortrait(index);
    return addClient(seed, add, { owner: owner.member, trainer, name, index, hasPortrait });
  });
  const staff = [owner, manager, ...trainers, ...(second ? [second] : [])];
  const [first] = clients;
  // The first client can sign in, with an address other than the one in the profile. An empty
  // roster leaves this undefined and adds no account.
  const client = first && {
    userId: first.id,
    role: 'client',
    email: `client@${DOMAIN}`,
    roles: ['client'],
    companyId,
    name: first.name,
  };
  // The second manager is found only among the accounts, so code that walks through owner, manager
  // and trainers doesn't meet her.
  return {
    companyId,
    owner: owner.member,
    manager: manager.member,
    trainers: team,
    clients,
    accounts: [...staff.map(({ account }) => account), ...(client ? [client] : [])],
  };
}

/** Of everybody in the demo but one client. */
export const TIMEZONE = 'Europe/Berlin';

/**
 * Columns that staff and clients share. Callers spread this first and may override it afterwards,
 * as the client abroad does with the time zone.
 */
const profile = ({ first, last, gender }: PersonName, email: string) => ({
  first_name: first,
  last_name: last,
  full_name: fullName({ first, last }),
  gender,
  email,
  unit_system: 'metric',
  language: 'de',
  timezone: TIMEZONE,
  show_unverified_foods: true,
  profile_completed: true,
  email_verified: true,
});

function addStaff(seed: Seed, add: AddRow, companyId: string, entry: StaffEntry, place: number) {
  const { role, title } = entry;
  // Built from role and place rather than the name, so renaming somebody leaves the id and all
  // references to it alone.
  const userId = seed.id('staff', role, place);
  // The first of a role signs in as `owner`, `manager` or `trainer`, the next as `trainer2`.
  const email = `${role}${place > 1 ? place : ''}@${DOMAIN}`;
  // Trainers arrive 40 days apart, the first 760 days ago and the second 720. Leads date from 20
  // days after the company's own row.
  const since = seed.instant(role === 'trainer' ? -800 + place * 40 : -880);
  add(
    'profiles',
    {
      id: userId,
      ...profile(entry, email),
      job_title: title,
      account_type: 'coach',
      is_coach: true,
      visible_to_clients: true,
    },
    since,
  );
  add('user_company_roles', { id: seed.id('role', userId), user_id: userId, role }, since);
  const name = fullName(entry);
  return {
    member: { id: userId, role, name },
    account: { userId, email, role, roles: [role], companyId, name },
  };
}

/**
 * Roster indexes, checked before the pattern by last digit; a company with fewer clients simply
 * lacks these two.
 */
const JUST_JOINED = 56;
/**
 * Five months count as 152 days, so a start at -165 puts the last day at -14, two weeks ago.
 */
const JUST_LEFT = 58;

/** When a contract runs, in days from today. Most are active, and some of those end soon. */
function contractSpan(seed: Seed, index: number) {
  const dice = seed.dice('contract', index);
  // The first match wins, so these fixed cases must stay above the switch. The two featured
  // clients started 140 and 170 days ago.
  if (index < FEATURED.length) return { status: 'active', start: -140 - index * 30, months: 12 };
  if (index === JUST_JOINED) return { status: 'active', start: -12, months: 12 };
  if (index === JUST_LEFT) return { status: 'terminated', start: -165, months: 5 };
  switch (index % 10) {
    case 4:
      // Six months count as 182 days with the last one included, so a draw of 3 ends in 2 days and
      // a draw of 28 in 27.
      return { status: 'active', start: between(dice, 3, 28) - 182, months: 6 };
    case 7:
      // A positive start lies in the future: signed, but not yet running.
      return { status: 'pending', start: between(dice, 3, 25), months: 6 };
    case 8:
      return { status: 'terminated', start: -between(dice, 200, 400), months: 5 };
    case 9:
      // Twelve months count as 365 days, so even the latest start, 400 days ago, ended 36 days
      // ago.
      return { status: 'inactive', start: -between(dice, 400, 700), months: 12 };
    default:
      return { status: 'active', start: -between(dice, 20, 240), months: 12 };
  }
}

/** The first client's zones follow from her heart-rate reserve, the second's from a laboratory. */
const THRESHOLDS = [
  {
    hr_max: 190,
    hr_max_source: 'suggested_from_sessions',
    hr_rest_manual: 50,
    hr_rest_manual_source: 'manual',
  },
  { lthr: 161, threshold_pace_s_per_km: 285, hr_zone_boundaries: [134, 153, 163, 173] },
];

/** The client whose days end hours after the company's. */
const ABROAD = 3;

/** Of the clients who measure, most phones reported this morning and a few fell silent. */
function lastHealthSync(seed: Seed, index: number) {
  // Below index 20 only client 2 has never synced. Clients 5, 12 and 19 were last heard from four
  // days ago.
  if (index === 2 || index >= 20) return null;
  return seed.instant(index % 7 === 5 ? -4 : 0, 6);
}

interface NewClient {
  readonly owner: StaffMember;
  readonly trainer: StaffMember;
  readonly name: PersonName;
  readonly index: number;
  readonly hasPortrait: boolean;
}

function addClient(seed: Seed, add: AddRow, client: NewClient): Client {
  const { owner, trainer, name, index, hasPortrait } = client;
  const dice = seed.dice('client', index);
  const id = seed.id('client', index);
  const { status, start, months } = contractSpan(seed, index);
  // The last day counts as part of the contract, hence the minus one: a start at -12 over 12
  // months gives -12 + 365 - 1 = 352.
  const end = start + Math.round(months * 30.4) - 1;
  // A contract may start in the future, but the client's rows must already exist, so they date
  // from yesterday at the latest.
  const since = Math.min(start, -1);
  const at = seed.instant(since, 9, index % 60);
  // Days stop at 28 so that the date exists in every month.
  const birthday = [between(dice, 1958, 2004), between(dice, 1, 12), between(dice, 1, 28)];
  const [address_city, address_country] = pick(dice, CITIES);
  const email = `${mailName(name)}${index + 1}@mail.example`;
  const heightCm = name.gender === 'female' ? between(dice, 157, 181) : between(dice, 169, 194);
  // Derived from a body mass index between 20.5 and 31, so that weight suits height: a draw of 250
  // at 180 cm gives 25 × 3.24 = 81 kg.
  const weightKg = Math.round((between(dice, 205, 310) / 10) * (heightCm / 100) ** 2);
  // Order matters in this row: the entries for the client abroad must follow the general ones to
  // replace them. `THRESHOLDS` has two entries; for later indexes the spread of undefined adds
  // nothing.
  add(
    'profiles',
    {
      id,
      ...profile(name, email),
      avatar_url: hasPortrait ? portraitAddress(seed, id) : null,
      phone: `+49 170 555 ${String(1000 + index).slice(-4)}`,
      address_city,
      address_country,
      date_of_birth: birthday.map((part) => twoDigits(part)).join('-'),
      height_cm: heightCm,
      weight_kg: weightKg,
      fitness_level: pick(dice, ['beginner', 'intermediate', 'advanced']),
      account_type: 'client',
      ...(index === ABROAD && {
        timezone: 'America/Denver',
        address_city: 'Denver',
        address_country: 'US',
      }),
      ...THRESHOLDS[index],
      last_health_sync_at: lastHealthSync(seed, index),
      food_market_country: index % 10 === 7 ? 'CY' : null,
    },
    at,
  );
  const contractId = seed.id('contract', index);
  // The earlier contracts are handled while this row is being built, thus before it is added
  // itself. For `RENEWED_AHEAD` the last spread overrides status and end. `started_at` stays null
  // until the start is reached, `ended_at` until the end has passed.
  add(
    'client_contracts',
    {
      id: contractId,
      client_id: id,
      title: pick(dice, CONTRACT_TITLES),
      status,
      ...addEarlierContracts(seed, add, { index, id, trainerId: trainer.id }, start),
      contract_number: `NC-${1001 + index}`,
      start_date: seed.day(start),
      end_date: seed.day(end),
      started_at: start <= 0 ? seed.instant(start, 0) : null,
      ended_at: end < 0 ? seed.instant(end, 23, 59) : null,
      ...(index === RENEWED_AHEAD && { status: 'archived', ended_at: seed.instant(RENEWED_ON) }),
      created_by: owner.id,
    },
    at,
  );
  // The trainer is tied to the contract, not directly to the client.
  add(
    'client_trainer_assignments',
    {
      id: seed.id('assignment', index),
      client_contract_id: contractId,
      trainer_id: trainer.id,
      assigned_at: at,
    },
    at,
  );
  // `active` follows the contract span, even where the stored row was archived afterwards. `until`
  // is the last day that can have history: today for a running contract, otherwise its end. Denver
  // is eight hours behind Berlin for most of the year.
  return {
    id,
    email,
    name: fullName(name),
    gender: name.gender,
    contractId,
    trainerId: trainer.id,
    active: status === 'active',
    since,
    until: Math.min(end, 0),
    heightCm,
    weightKg,
    hoursBehind: index === ABROAD ? 8 : 0,
  };
}
