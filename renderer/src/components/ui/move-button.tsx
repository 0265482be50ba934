import { GlyphButton } from './glyph-button';

interface MoveButtonProps {
  direction: 'up' | 'down';
  label: string;
  isPossible: boolean;
  onMove: () => void;
}

/**
 * Moves a row by one place. Not pressable by `aria-disabled` alone: `disabled` would take the focus
 * once the row is at the end.
 */
export const MoveButton = ({ direction, label, isPossible, onMove }: MoveButtonProps) => (
  <GlyphButton
    icon={`arrow-${direction}`}
    label={label}
    aria-disabled={!isPossible}
    onClick={isPossible ? onMove : undefined}
    className="aria-disabled:pointer-events-none aria-disabled:opacity-50"
  />
);
