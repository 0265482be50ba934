/** Everything that an administration page is built from. */

export { sortRows } from '@shared/core/sort-rows';
export { PersonName } from '@/components/person-name';
export { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
export { personLabelFromName, personLabelWithId, resolvePersonName } from '@/lib/person-name';
export { statusTone } from '../lib/status-tone';
export { type AdminAction, AdminActionButton, AdminActionGroup } from './kit/admin-actions';
export {
  type AdminColumn,
  AdminDataTable,
  type AdminSelectionConfig,
  AdminTablePage,
} from './kit/admin-data-table';
export { AdminFilterChips, type AdminFilterOption } from './kit/admin-filter-chips';
export { AdminPageShell, type AdminPrimaryAction } from './kit/admin-page-shell';
export { ListPager } from './kit/list-pager';
export { StatusChip } from './kit/status-chip';
