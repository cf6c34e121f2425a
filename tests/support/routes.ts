import { type Callers } from '../../service/core/callers';
import { type Service } from '../../service/core/service';
import { PARTS } from '../../service/parts';

const METHODS = { get: 'GET', post: 'POST', upload: 'POST', delete: 'DELETE' };
type Way = keyof typeof METHODS;

/** The routes that the service has, such as "GET /me". `ways` can leave some kinds out. */
export function routesOf(service: Service, ways = Object.keys(METHODS) as Way[]): string[] {
  const routes: string[] = [];
  const add = (way: Way) => (path: string) => {
    if (ways.includes(way)) routes.push(`${METHODS[way]} ${path}`);
  };
  const adding = {
    get: add('get'),
    post: add('post'),
    upload: add('upload'),
    delete: add('delete'),
  };
  const anyCaller = new Proxy({}, { get: () => adding }) as Callers;
  for (const part of PARTS) part.routes?.(anyCaller, service);
  return routes;
}
