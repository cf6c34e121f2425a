import { isIP, isIPv4 } from 'node:net';

/**
 * What attempts from an address are counted by. One connection has endless IPv6 addresses, which begin
 * alike; all IPv4 ones that are written as IPv6 do so too, and count whole.
 */
export function networkOf(from: string): string {
  // Some proxies write the port, too.
  const [, v6, v4] = /^\[(.+)\](?::\d+)?$|^([\d.]+):\d+$/.exec(from) ?? [];
  const ip = v6 ?? v4 ?? from;
  if (!isIP(ip)) return ip;
  const address = isIPv4(ip) ? `::ffff:${ip}` : ip.split('%')[0];
  // A web address writes each in one way only: short, and in hex.
  const written = new URL(`http://[${address}]`).hostname.slice(1, -1);
  if (written.startsWith('::ffff:')) return written;
  const parts = (text: string) => text.split(':').filter(Boolean);
  const zeros = '0:'.repeat(8 - parts(written).length);
  return parts(written.replace('::', `:${zeros}`))
    .slice(0, 4)
    .join(':');
}
