/*
 * Draws each key of the icon map with its name beside it, in an eight-column list sorted once when
 * the module loads.
 */
import { type IconName, UIcon } from '@/components/ui/uicon';
import { ICONS } from '@/styles/icon-names';

/**
 * Object.keys returns string[], hence the cast.
 */
const names = Object.keys(ICONS).sort() as IconName[];

export function Icons() {
  return (
    <ul className="selectable col-span-4 grid grid-cols-8 gap-x-4 gap-y-2 text-2xs text-foreground-muted">
      {names.map((name) => (
        <li key={name} className="flex items-center gap-2">
          <UIcon name={name} className="text-foreground" />
          <span className="truncate">{name}</span>
        </li>
      ))}
    </ul>
  );
}
