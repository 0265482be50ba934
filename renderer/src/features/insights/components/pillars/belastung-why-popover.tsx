/*
 * Renders a small button that opens a popover about the load figure. The popover joins the shared
 * documentation text of the metric with a translated note on the tile's scale. Whether it is open
 * is local state, and the button's ref gives the card its anchor.
 */
import { kennzahlDocStaff, PILLAR_BELASTUNG } from '@shared/analytics/kennzahlen';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PopoverCard } from '@/components/ui/popover-card';
import { useTranslate } from '../../hooks/use-translate';

function BelastungWhyBody() {
  const t = useTranslate();
  // The metric's documentation is not a translation key but a function of the language, so the
  // current language has to be read here and passed on.
  const { language } = useTranslation().i18n;
  return (
    <div className="flex flex-col gap-2 text-foreground-muted">
      <p>{kennzahlDocStaff(PILLAR_BELASTUNG, language)}</p>
      <p>{t('belastung.why.arc')}</p>
    </div>
  );
}

/** Explains the load tile. */
export function BelastungWhyPopover() {
  const t = useTranslate();
  // `t` resolves the texts of the insights pack, while `common` reaches shared keys outside it,
  // such as the label of the close button.
  const common = useTranslation().t;
  const [open, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const close = () => setOpen(false);

  const title = t('belastung.why.title');
  // The button toggles, whereas the card's own `onClose` and the close glyph can only close. The
  // body is mounted only while the popover is open.
  return (
    <>
      <button
        ref={button}
        type="button"
        aria-label={t('belastung.why.buttonAria')}
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        className="flex items-center gap-1 rounded-sm font-medium text-2xs hover:underline"
      >
        <UIcon name="info" size={11} />
        {t('belastung.why.button')}
      </button>
      {open && (
        <PopoverCard
          anchorRef={button}
          onClose={close}
          maxHeight={420}
          aria-label={title}
          className="w-[26rem] max-w-[90vw] overflow-y-auto p-4"
        >
          <header className="mb-2 flex items-center justify-between gap-2">
            <h4 className="font-semibold">{title}</h4>
            <GlyphButton icon="close" label={common('common.close')} onClick={close} />
          </header>
          <BelastungWhyBody />
        </PopoverCard>
      )}
    </>
  );
}
