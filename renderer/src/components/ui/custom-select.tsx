import { cn } from '@/lib/cn';
import { Select, type SelectOption } from './select';

export interface CustomSelectProps {
  value: string;
  onChange: (value: string) => void;
  options: readonly SelectOption[];
  placeholder?: string;
  disabled?: boolean;
  className?: string;
  'aria-label'?: string;
}

/** A compact select for the middle of a sentence or a toolbar: value in, value out. */
export function CustomSelect({ onChange, className, ...rest }: CustomSelectProps) {
  return (
    <div className={cn('inline-block', className)}>
      <Select
        {...rest}
        density="compact"
        className="h-[1.75rem] text-xs"
        onChange={(event) => onChange(event.target.value)}
      />
    </div>
  );
}
