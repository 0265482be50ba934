import { GlyphButton } from './glyph-button';

interface MoveButtonProps {
  direction: 'up' | 'down';
  label: string;
  isPossible: boolean;
  onMove: () => void;
}

/**
 * Moves a row by one place. At the end it is off by `aria-disabled` alone: a disabled button can't get
 * the focus back that it lost on its way down.
 */
export const MoveButton = ({ direction, label, isPossible, onMove }: MoveButtonProps) => (
  <GlyphButton
    icon={`arrow-${direction}`}
    label={label}
    aria-disabled={!isPossible}
    onClick={isPossible ? onMove : undefined}
  />
);
