import type { CredentialBackend, UserEncryption } from '../desktop';

type Call = 'read' | 'write' | 'delete';

/** A credential store in memory that can fail, stall or fill up. */
export class StandInCredentials implements CredentialBackend {
  readonly #secrets = new Map<string, string>();
  readonly #failures = new Map<Call, Error>();
  readonly calls: { readonly call: Call; readonly service: string; readonly account: string }[] =
    [];
  /** Awaited before each result: a promise that a test resolves makes the store slow. */
  delay: Promise<void> | null = null;
  /** Writes beyond this number are refused. */
  writesLeft = Number.POSITIVE_INFINITY;

  /** Makes these calls fail until `recover`. */
  fail(calls: Call | readonly Call[], error = new Error('The credential store refused')): void {
    for (const call of [calls].flat()) this.#failures.set(call, error);
  }

  recover(): void {
    this.#failures.clear();
    this.writesLeft = Number.POSITIVE_INFINITY;
  }

  /** What the store holds, without a call being counted. */
  peek(service: string, account: string): string | null {
    return this.#secrets.get(key(service, account)) ?? null;
  }

  put(service: string, account: string, secret: string): void {
    this.#secrets.set(key(service, account), secret);
  }

  get size(): number {
    return this.#secrets.size;
  }

  async read(service: string, account: string): Promise<string | null> {
    await this.#enter('read', service, account);
    return this.peek(service, account);
  }

  async write(service: string, account: string, secret: string): Promise<void> {
    await this.#enter('write', service, account);
    if (this.writesLeft <= 0) throw new Error('The credential store is full');
    this.writesLeft -= 1;
    this.put(service, account, secret);
  }

  async delete(service: string, account: string): Promise<boolean> {
    await this.#enter('delete', service, account);
    return this.#secrets.delete(key(service, account));
  }

  async #enter(call: Call, service: string, account: string): Promise<void> {
    this.calls.push({ call, service, account });
    await this.delay;
    const failure = this.#failures.get(call);
    if (failure) throw failure;
  }
}

const key = (service: string, account: string) => JSON.stringify([service, account]);

/** Not encryption at all: it only turns bytes around, so that tests see that it was used. */
export class StandInEncryption implements UserEncryption {
  kind: ReturnType<UserEncryption['backend']> = 'system';
  backendFailure: Error | null = null;
  decryptFailure: Error | null = null;

  backend(): ReturnType<UserEncryption['backend']> {
    if (this.backendFailure) throw this.backendFailure;
    return this.kind;
  }

  encrypt(text: string): Uint8Array {
    if (this.kind === 'none') throw new Error('No encryption on this system');
    return Uint8Array.from(Buffer.from(text, 'utf8')).reverse();
  }

  decrypt(bytes: Uint8Array): string {
    if (this.decryptFailure) throw this.decryptFailure;
    return Buffer.from(Uint8Array.from(bytes).reverse()).toString('utf8');
  }
}
