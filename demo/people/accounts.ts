/*
 * Keeps the accounts in memory in a map by user id and finds them by id or by address. Account
 * objects are replaced, not altered: a change stores a new object under the same id, so one that
 * was read earlier keeps its old values and has to be looked up again. Passwords come in as plain
 * text through `create`, `setPassword` and `signIn`, and only a salted hash is stored.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../http/refusal';
import { hashPassword, type PasswordHash, passwordFits } from './password';

export interface Account {
  readonly userId: string;
  readonly email: string;
  readonly roles: readonly string[];
  readonly companyId: string | null;
  readonly disabled: boolean;
  /** Null while the person signs in with mailed codes only. */
  readonly password: PasswordHash | null;
}

export interface NewAccount {
  readonly email: string;
  readonly userId?: string;
  readonly roles?: readonly string[];
  readonly companyId?: string | null;
  readonly password?: string;
}

const normalized = (email: string) => email.trim().toLowerCase();

/** Everybody who may sign in. */
export class Accounts {
  readonly #byId = new Map<string, Account>();

  constructor(accounts: Iterable<Account> = []) {
    for (const account of accounts) this.#byId.set(account.userId, account);
  }

  get all(): readonly Account[] {
    return [...this.#byId.values()];
  }

  byId(userId: string): Account | undefined {
    return this.#byId.get(userId);
  }

  byEmail(email: string): Account | undefined {
    const wanted = normalized(email);
    // Only the wanted address is normalized here, so a stored one is found only if it is in that
    // form already.
    return this.all.find((account) => account.email === wanted);
  }

  /** The address as accounts have it, unless somebody else signs in with it. */
  freeAddress(given: string, userId?: string): string {
    const email = normalized(given);
    const owner = this.byEmail(email);
    // With their own `userId`, somebody may save the address they already have; without one, any
    // owner is a conflict.
    if (owner && owner.userId !== userId)
      throw new Refusal(409, 'AUTH_EMAIL_TAKEN', 'There is an account for this address already');
    return email;
  }

  async create(given: NewAccount): Promise<Account> {
    const { userId = randomUUID(), roles = [], companyId = null, password } = given;
    const email = this.freeAddress(given.email);
    // An account without a password gets null, which `signIn` turns down before it derives any
    // key.
    const hash = password === undefined ? null : await hashPassword(password);
    const account = { userId, email, roles, companyId, disabled: false, password: hash };
    this.#byId.set(userId, account);
    return account;
  }

  change(userId: string, changes: Partial<Omit<Account, 'userId'>>): Account {
    const account = this.#byId.get(userId);
    if (!account) throw new Error(`No account ${userId}`);
    const changed = { ...account, ...changes };
    this.#byId.set(userId, changed);
    return changed;
  }

  async setPassword(userId: string, password: string): Promise<Account> {
    return this.change(userId, { password: await hashPassword(password) });
  }

  remove(userId: string): void {
    this.#byId.delete(userId);
  }

  /** The account that this address and password open. */
  async signIn(email: string, password: string): Promise<Account | null> {
    const account = this.byEmail(email);
    // Null stands for an unknown address, an account without a password and a wrong password
    // alike. `disabled` plays no part here: `Sessions.start` refuses such an account.
    return account?.password && (await passwordFits(password, account.password)) ? account : null;
  }
}
