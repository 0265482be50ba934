import { generateKeyPairSync, randomBytes, sign } from 'node:crypto';
import { DAY_MS } from '@shared/days/civil-day';

export const SECURE_HOST = 'localhost';

/** Both as PEM, under the names that Node's TLS options give them. */
export interface Certificate {
  readonly cert: string;
  readonly key: string;
}

let made: Certificate | undefined;

/**
 * The self-signed certificate of this process for `localhost`. Its key is made when it is first
 * needed and never leaves the memory, so that trusting the certificate endangers nobody.
 */
export function localCertificate(): Certificate {
  made ??= createCertificate();
  return made;
}

/** One element of the binary notation (DER) that certificates are written in. */
function element(tag: number, ...parts: readonly Uint8Array[]): Buffer {
  const content = Buffer.concat(parts);
  const { length } = content;
  const size = length < 0x100 ? [length] : [length >> 8, length & 0xff];
  // From 128 on, the length is led by the number of its own bytes.
  const lead = length < 0x80 ? [] : [0x80 + size.length];
  return Buffer.concat([Buffer.from([tag, ...lead, ...size]), content]);
}

const sequence = (...parts: readonly Uint8Array[]) => element(0x30, ...parts);
const set = (...parts: readonly Uint8Array[]) => element(0x31, ...parts);
const integer = (bytes: Uint8Array) => element(0x02, bytes);
const identifier = (hex: string) => element(0x06, Buffer.from(hex, 'hex'));
const bits = (bytes: Uint8Array) => element(0x03, Buffer.of(0), bytes);
const octets = (bytes: Uint8Array) => element(0x04, bytes);
const TRUE = element(0x01, Buffer.of(0xff));

/** `YYMMDDhhmmssZ` */
const time = (instant: number) => {
  const digits = new Date(instant).toISOString().replace(/\D/g, '').slice(2, 14);
  return element(0x17, Buffer.from(`${digits}Z`));
};

const ECDSA_WITH_SHA256 = sequence(identifier('2a8648ce3d040302'));
const COMMON_NAME = identifier('550403');
const ALTERNATIVE_NAMES = identifier('551d11');
const BASIC_CONSTRAINTS = identifier('551d13');

function createCertificate(): Certificate {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const host = Buffer.from(SECURE_HOST);
  const name = sequence(set(sequence(COMMON_NAME, element(0x0c, host))));
  const now = Date.now();
  const content = sequence(
    element(0xa0, integer(Buffer.of(2))), // version 3
    integer(Buffer.concat([Buffer.of(1), randomBytes(8)])), // the 1 keeps the number positive
    ECDSA_WITH_SHA256,
    name,
    sequence(time(now - DAY_MS), time(now + 30 * DAY_MS)),
    name,
    publicKey.export({ type: 'spki', format: 'der' }),
    element(
      0xa3,
      sequence(
        sequence(BASIC_CONSTRAINTS, TRUE, octets(sequence(TRUE))), // may vouch for itself
        sequence(ALTERNATIVE_NAMES, octets(sequence(element(0x82, host)))),
      ),
    ),
  );
  const signed = sequence(content, ECDSA_WITH_SHA256, bits(sign('sha256', content, privateKey)));
  const lines = signed.toString('base64').replace(/.{64}(?=.)/g, '$&\n');
  return {
    cert: `-----BEGIN CERTIFICATE-----\n${lines}\n-----END CERTIFICATE-----\n`,
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
  };
}
