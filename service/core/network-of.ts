import { isIPv6 } from 'node:net';

/**
 * What attempts from an address are counted by. One connection has endless IPv6 addresses, which begin
 * alike; all IPv4 ones that are written as IPv6 do so too, and count whole.
 */
export function networkOf(ip: string): string {
  if (!isIPv6(ip)) return ip;
  // A web address writes each in one way only: short, in hex and without a zone.
  const written = new URL(`http://[${ip.split('%')[0]}]`).hostname.slice(1, -1);
  const mapped = /^::ffff:(\w+):(\w+)$/.exec(written);
  if (mapped) {
    const halves = mapped.slice(1).map((half) => parseInt(half, 16));
    return halves.flatMap((half) => [half >> 8, half & 255]).join('.');
  }
  const parts = (text: string) => text.split(':').filter(Boolean);
  const zeros = '0:'.repeat(8 - parts(written).length);
  return parts(written.replace('::', `:${zeros}`))
    .slice(0, 4)
    .join(':');
}
