import { groupBy } from '@shared/core/group-by';
import { Fragment, type ReactNode } from 'react';
import type { CustomFieldItem } from '../lib/custom-fields';

interface CustomFieldGroupsProps {
  fields: readonly CustomFieldItem[];
  children: (field: CustomFieldItem) => ReactNode;
}

/** The fields of a group stand together below its name, after those that have none. */
export function CustomFieldGroups({ fields, children }: CustomFieldGroupsProps) {
  const groups = groupBy(fields, ({ fieldGroup }) => fieldGroup?.trim() ?? '');
  return [...groups]
    .sort(([a], [b]) => Number(a !== '') - Number(b !== ''))
    .map(([name, members]) => (
      <Fragment key={name}>
        {name && <h3 className="font-semibold">{name}</h3>}
        {members.map(children)}
      </Fragment>
    ));
}
