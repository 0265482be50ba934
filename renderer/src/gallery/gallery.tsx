/*
 * Renders the gallery's sections under two switches, for theme and flavour. Both start from the
 * address's hash; an effect then applies each choice to the document, the theme store and the
 * hash.
 */
import { BRANDS, type FlavorId } from '@shared/brand/brands';
import { useLayoutEffect, useState } from 'react';
import { Segments } from '@/components/ui/segments';
import { Toaster } from '@/components/ui/toaster';
import { useThemeStore } from '@/stores/theme-store';
import { sections } from './sections';

const THEMES = [
  { value: 'dark', label: 'Dark' },
  { value: 'light', label: 'Light' },
] as const;
const FLAVOURS = Object.values(BRANDS).map(({ flavorId, brandName }) => ({
  value: flavorId,
  label: brandName,
}));

type Theme = (typeof THEMES)[number]['value'];

/** Every control in its states: `gallery.html#light-tallowbrink` opens in that look. */
export function Gallery() {
  // The first item, the whole match, is skipped. Without a match both parts are undefined, which
  // gives dark and the default flavour; a valid theme with an unknown flavour keeps the theme.
  const [, startTheme, startFlavour] = /^#(light|dark)-(\w+)$/.exec(location.hash) ?? [];
  const [theme, setTheme] = useState<Theme>(startTheme === 'light' ? 'light' : 'dark');
  const [flavour, setFlavour] = useState<FlavorId>(
    startFlavour === 'tallowbrink' ? 'tallowbrink' : 'quorvandel',
  );

  // A layout effect runs before the browser paints, so the old look does not flash.
  useLayoutEffect(() => {
    const { className, style } = document.documentElement;
    document.documentElement.className = `${theme} ${flavour}`;
    style.setProperty('--brand-accent', BRANDS[flavour].accentColor);
    style.setProperty('--brand-on-accent', BRANDS[flavour].onAccentColor);
    useThemeStore.setState({ resolved: theme });
    // Replaces the history entry instead of adding one, so the back button does not step through
    // looks, and a reload keeps the current one.
    history.replaceState(null, '', `#${theme}-${flavour}`);
    // Restores the class string read before this run changed it.
    return () => {
      document.documentElement.className = className;
    };
  }, [theme, flavour]);

  return (
    <main className="mx-auto max-w-[1440px]">
      <div className="absolute top-6 right-10 flex gap-4">
        <Segments aria-label="Theme" options={THEMES} value={theme} onChange={setTheme} />
        <Segments aria-label="Flavour" options={FLAVOURS} value={flavour} onChange={setFlavour} />
      </div>
      {sections.map(({ title, Content }) => (
        <section key={title} className="border-hairline border-b px-10 pt-6 pb-8">
          <h1 className="mb-5 flex h-7 items-center font-semibold text-base">{title}</h1>
          <div className="grid grid-cols-4 gap-8">
            <Content />
          </div>
        </section>
      ))}
      <Toaster />
    </main>
  );
}
