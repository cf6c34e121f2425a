import { isIP, isIPv4 } from 'node:net';

/**
 * The network of an address, by which attempts are counted. One connection has endless IPv6
 * addresses, which all begin alike, so only their first half counts. An IPv4 address counts whole,
 * also when it is written as an IPv6 one.
 */
export function networkOf(from: string): string {
  // Some proxies write the port, too.
  const [, v6, v4] = /^\[(.+)\](?::\d+)?$|^([\d.]+):\d+$/.exec(from) ?? [];
  const ip = v6 ?? v4 ?? from;
  if (!isIP(ip)) return ip;
  const address = isIPv4(ip) ? `::ffff:${ip}` : ip.split('%')[0];
  // An IPv6 address can be written in many ways. `URL` turns each of them into the same one:
  // short, and in hex.
  const written = new URL(`http://[${address}]`).hostname.slice(1, -1);
  if (written.startsWith('::ffff:')) return written;
  const parts = (text: string) => text.split(':').filter(Boolean);
  const zeros = '0:'.repeat(8 - parts(written).length);
  return parts(written.replace('::', `:${zeros}`))
    .slice(0, 4)
    .join(':');
}
