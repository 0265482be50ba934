import { cn } from '@/lib/cn';
import { Button, type ButtonProps } from './button';
import { type IconName, UIcon } from './uicon';

export interface GlyphButtonProps extends Omit<ButtonProps, 'size' | 'children' | 'title'> {
  icon: IconName;
  /** What it does, as tooltip and as its name. */
  label: string;
}

/** The small button of rows and headers. */
export const GlyphButton = ({
  icon,
  label,
  variant = 'ghost',
  className,
  ...rest
}: GlyphButtonProps) => (
  <Button
    type="button"
    {...rest}
    variant={variant}
    size="icon"
    title={label}
    aria-label={rest['aria-label'] ?? label}
    className={cn('size-6', className)}
  >
    <UIcon name={icon} size={14} />
  </Button>
);
