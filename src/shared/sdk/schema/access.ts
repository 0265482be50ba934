/** The roles that the matrix names, the most permissive one first. */
export const ROLES = [
  'owner',
  'admin',
  'manager',
  'trainer',
  'client',
  'personal_pro',
  'personal_free',
] as const;

export type Role = (typeof ROLES)[number];

export type Permission = 'view' | 'create' | 'edit' | 'delete';

/** Rights by role. A role that is not named has none. */
export type Access = { readonly [R in Role]?: readonly Permission[] };

const ALL = ['view', 'create', 'edit', 'delete'] as const;
const VIEW = ['view'] as const;

const leaders = (rights: readonly Permission[]): Access => ({
  owner: rights,
  admin: rights,
  manager: rights,
});
const persons = (rights: readonly Permission[]): Access => ({
  client: rights,
  personal_pro: rights,
  personal_free: rights,
});

/** Who may do what, in the patterns that the server's tables follow. */
export const access = {
  /** What staff write for clients and clients read: plans, goals, phases. */
  coaching: { ...leaders(ALL), trainer: ALL, ...persons(VIEW) },
  /** What clients record and staff may correct: sessions, diaries, measurements. */
  recorded: { ...leaders(ALL), trainer: ALL, ...persons(ALL) },
  /** What clients log for themselves and staff only read. */
  logged: { ...leaders(VIEW), trainer: VIEW, ...persons(ALL) },
  /** What staff keep among themselves: notes, tasks, templates. */
  staff: { ...leaders(ALL), trainer: ALL },
  /** What the company's leaders decide and trainers use. */
  led: { ...leaders(ALL), trainer: VIEW },
  /** The same, readable by clients too. */
  ledPublic: { ...leaders(ALL), trainer: VIEW, ...persons(VIEW) },
  /** Records of people and the company itself: leaders change them, nobody adds or deletes any. */
  register: { ...leaders(['view', 'edit']), trainer: VIEW, ...persons(VIEW) },
  /** What only the owner and the administrator decide. */
  owned: { owner: ALL, admin: ALL, manager: VIEW, trainer: VIEW },
  /** What the server itself writes. */
  computed: { ...leaders(VIEW), trainer: VIEW, ...persons(VIEW) },
  /** What the server writes for the company's leaders. */
  leaders: leaders(VIEW),
  /** What never leaves the server. */
  none: {},
} as const satisfies Record<string, Access>;
