/*
 * Builds the cache keys for the session, people, rights, contracts, payments, settings, audit and
 * sync state. Only companies and trainer substitutions lie under 'entity', where changes of their
 * mirrored rows reach them; the other families begin with names of their own. A shorter key such
 * as roles.all() serves as the prefix by which the longer ones are refreshed.
 */
import { entityKeys, type Id, key } from './key';

/** People, rights and settings of the company, and the session itself. */
export const auth = { status: () => key('auth', 'status') };

export const companies = entityKeys('companies');

export const profiles = {
  all: () => key('profiles'),
  timezone: (userId: Id) => key('profiles', 'timezone', userId),
};

export const roles = {
  all: () => key('roles'),
  byUser: (userId: Id) => key('roles', 'byUser', userId),
  byCompany: (companyId: Id) => key('roles', 'byCompany', companyId),
};

export const managerTrainerAssignments = {
  all: () => key('managerTrainerAssignments'),
  company: (companyId: Id) => key('managerTrainerAssignments', 'company', companyId),
};

export const clientTrainerAssignments = {
  all: () => key('clientTrainerAssignments'),
  contract: (contractId: Id) => key('clientTrainerAssignments', 'contract', contractId),
};

/**
 * These keys have several different first parts, so root() is no prefix of the others: refreshing
 * everything about contracts takes one refresh per family.
 */
export const contracts = {
  root: () => key('contracts'),
  goalCompletion: (contractId: Id) => key('contract-goal-completion', contractId),
  // Reaches renewals and renewalRows, but not renewalsPage, whose first part is another word.
  allRenewals: () => key('contract-renewals'),
  renewals: (from: string, to: string) => key('contract-renewals', from, to),
  // The word rows keeps this apart from renewals for the same dates, so the two can hold different
  // shapes.
  renewalRows: (from: string, to: string) => key('contract-renewals', 'rows', from, to),
  renewalsPage: (request: unknown) => key('contract-renewals-page', request),
  engagementChain: (clientUserId: Id) => key('engagement-chain', clientUserId),
  customFieldFilter: (fieldId: Id, op: Id, value: Id) =>
    key('custom-field-filter', fieldId, op, value),
};

export const contractTemplates = {
  all: () => key('contract-templates'),
  list: (userId: Id, companyId: Id) => key('contract-templates', userId, companyId),
};

const substitutionRows = entityKeys('trainerSubstitutions');

/**
 * Both hang below the entity root and add a word before the id, so a company and a user with equal
 * ids couldn't share an entry.
 */
export const substitutions = {
  all: (companyId: Id) => key(...substitutionRows.all(), 'company', companyId),
  active: (userId: Id) => key(...substitutionRows.all(), 'activeFor', userId),
};

export const payments = {
  status: () => key('payments', 'status'),
  offers: () => key('payments', 'offers'),
  purchases: () => key('payments', 'purchases'),
};

export const invitations = {
  root: () => key('invitations'),
  all: (companyId: Id) => key('invitations', companyId ?? ''),
};

export const companySettings = {
  detail: (companyId: Id) => key('companySettings', companyId),
};

export const clientFeatureSettings = {
  detail: (clientId: Id) => key('clientFeatureSettings', clientId ?? ''),
};

export const featureFlags = { getAll: () => key('featureFlags', 'getAll') };

export const alertRules = { all: () => key('alertRules') };

export const notifications = {
  recipient: (userId: Id) => key('notifications', 'recipient', userId),
};

export const staffNotifications = {
  prefs: () => key('staffNotifications', 'prefs'),
  companyDefaults: () => key('staffNotifications', 'companyDefaults'),
};

export const templateFolders = {
  list: (actorId: Id, companyId: Id, kind: string) =>
    key('templateFolders', actorId, companyId, kind),
};

export const privacy = { settings: (companyId: Id) => key('privacy', 'settings', companyId ?? '') };

export const audit = {
  pull: (companyId: Id) => key('audit', 'pull', companyId),
  // Prefix of log and contract. Its two parts also make the name 'audit/log' that
  // reportForgottenRefresh exempts, so renaming one here means renaming it there.
  pages: () => key('audit', 'log'),
  log: (companyId: Id, query: unknown) => key('audit', 'log', companyId, query),
  // The word contract stands where log has the company's id, so a refresh of one company's log
  // doesn't include it.
  contract: (contractId: Id) => key('audit', 'log', 'contract', contractId),
};

export const legal = {
  all: () => key('legal'),
  status: (userId: Id, companyId: Id, locale: string) =>
    key('legal', 'status', userId, companyId, locale),
  history: (userId: Id, companyId: Id, offset: number) =>
    key('legal', 'history', userId, companyId, offset),
};

export const ownSettings = {
  presencePrivacy: (userId: Id) => key('presence-privacy', userId),
  productUsage: () => key('product-usage'),
};

export const sync = {
  unsent: () => key('sync', 'unsent'),
  diagnosis: (owner: Id) => key('sync', 'diagnosis', owner),
};

/**
 * Possible duplicates of what is being typed: no change of a table refreshes them, only the write.
 */
export const duplicates = {
  all: () => key('duplicates'),
  // Prefix of the exercise candidates whatever their request, so one refresh after a write covers
  // them together.
  exercises: () => key('duplicates', 'exercises'),
  exerciseCandidates: (request: unknown) => key('duplicates', 'exercises', request),
  profiles: () => key('duplicates', 'profiles'),
  profileCandidates: (request: unknown) => key('duplicates', 'profiles', request),
};
