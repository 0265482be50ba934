import type { i18n as Instance, TFunction } from 'i18next';

/**
 * The instance that components use. i18next merges all its options into those of every text, which
 * took a tenth of the time in which a screen is drawn. Here a text is looked up directly, and one
 * without values only once.
 *
 * `useTranslation` copies its instance's own properties for each component that mounts. This one
 * inherits them, and so has none to copy.
 */
export function forComponents(i18n: Instance): Instance {
  const functions = new Map<string, TFunction>();

  function textsOf(language: string, keyPrefix?: string): TFunction {
    const texts = new Map<string, unknown>();
    const look = (key: string, values?: object) =>
      Reflect.apply(i18n.t, i18n, [
        keyPrefix ? `${keyPrefix}.${key}` : key,
        { lng: language, ...values },
      ]);
    return new Proxy(Reflect.apply(i18n.getFixedT, i18n, [language, null, keyPrefix]), {
      apply(original, self, args: [key: string | string[], values?: object | string]) {
        const [key, values] = args;
        // Alternative keys and a bare default text are too rare to be worth a second rule.
        if (typeof key !== 'string' || typeof values === 'string')
          return Reflect.apply(original, self, args);
        if (values) return look(key, values);
        if (!texts.has(key)) texts.set(key, look(key));
        return texts.get(key);
      },
    });
  }

  return Object.create(
    Object.assign(Object.create(i18n), {
      getFixedT(language: string, _namespace?: string, keyPrefix?: string) {
        const name = `${language} ${keyPrefix ?? ''}`;
        const known = functions.get(name) ?? textsOf(language, keyPrefix);
        functions.set(name, known);
        return known;
      },
    }),
  );
}
