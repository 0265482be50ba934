import { cn } from '@/lib/cn';
import { SelectControl, type SelectControlProps } from './select-control';

export type InlineSelectProps = Omit<SelectControlProps, 'autoFocus' | 'placeholder'>;

/** A select small enough for the rows of a repeated field list. */
export function InlineSelect({ className, ...rest }: InlineSelectProps) {
  return <SelectControl {...rest} className={cn('h-6 gap-1 pr-1', className)} />;
}
