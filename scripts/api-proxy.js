const http = require('node:http');

/** Lets the bundler answer for the service too: what begins with /api goes to `target`. */
module.exports = (target) => (bundler) => (request, response, next) => {
  if (!request.url.startsWith('/api/')) return bundler(request, response, next);
  const passed = http.request(
    new URL(request.url, target),
    { method: request.method, headers: request.headers },
    (answer) => {
      response.writeHead(answer.statusCode, answer.headers);
      answer.pipe(response);
    },
  );
  passed.on('error', () => response.writeHead(502).end());
  request.pipe(passed);
};
