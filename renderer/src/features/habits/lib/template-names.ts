import { i18n } from '@/i18n';
import { ipc, unwrap } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { useAuthStore } from '@/stores/auth-store';

/** The server refuses a second template of one name, long after it looked saved here. */
export async function isTemplateNameTaken(name: string, ownId?: string): Promise<boolean> {
  const { companyId } = useAuthStore.getState();
  const reply = await ipc.entity('companyHabitTemplates').getPageAdvanced({
    filters: [whereEquals('company_id', companyId), whereEquals('name', name)],
    limit: 2,
  });
  return unwrap(reply).items.some(({ id }) => id !== ownId);
}

/** Names that are being created: the mirror doesn't know them yet. */
const reserved = new Set<string>();

/** Calls `create` with a free name, stamped with the time of day. */
export async function withNewTemplateName<Result>(
  create: (name: string) => Promise<Result>,
): Promise<Result> {
  for (let time = Date.now(); ; time += 1000) {
    const stamp = new Date(time).toISOString().slice(11, 19).replaceAll(':', '');
    const name = i18n.t('habits.list.newHabitName', { stamp });
    if (reserved.has(name)) continue;
    reserved.add(name);
    try {
      if (!(await isTemplateNameTaken(name))) return await create(name);
    } finally {
      reserved.delete(name);
    }
  }
}
