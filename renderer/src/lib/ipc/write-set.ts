import type { EntityRow, EntityWrite } from '@shared/bridge/entity-access';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { currentActorScope } from '@/stores/auth-store';
import type { EntityUpdates } from './entity';
import { sync } from './session';
import { unwrap } from './unwrap';

/** What one action writes in several rows, which are stored all or none. */
export class WriteSet {
  readonly #scope = currentActorScope();
  readonly #writes: EntityWrite[] = [];

  /** Returns the new row's id, so that others can name it before it is stored. */
  create<E extends EntityName>(entity: E, fields: EntityUpdates<EntityRows[E]>): string {
    const id = crypto.randomUUID();
    this.#writes.push({ entity, operation: 'create', id, fields });
    return id;
  }

  update<E extends EntityName>(entity: E, id: string, fields: EntityUpdates<EntityRows[E]>): void {
    this.#writes.push({ entity, operation: 'update', id, fields });
  }

  delete(entity: EntityName, id: string): void {
    this.#writes.push({ entity, operation: 'delete', id, fields: {} });
  }

  /** Returns the rows as they are stored, in the order of their writes. */
  async store(): Promise<readonly EntityRow[]> {
    if (currentActorScope() !== this.#scope) throw new Error('ACTOR_SCOPE_CHANGED');
    return unwrap(await sync.writeTogether(this.#writes));
  }
}
