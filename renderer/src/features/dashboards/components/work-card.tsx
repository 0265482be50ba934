import { Card, type CardProps } from '@/components/ui/card';

/** A card whose count is a plain number: what it lists is work, not news. */
export function WorkCard({ count = 0, ...card }: CardProps) {
  return (
    <Card
      {...card}
      trailing={count > 0 && <span className="figures text-foreground-muted">{count}</span>}
    />
  );
}
