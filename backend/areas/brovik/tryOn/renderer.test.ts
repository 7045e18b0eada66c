/*
 * Puts a small local HTTP server in the place of a picture service and checks that the renderer
 * talks to it once its address is in the environment. The analysis must fail with the service's
 * own words, and the rendering must follow the returned address to the bytes of the picture.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';

import { createRenderer } from './renderer';

const look = {
  ...{ ownerUid: '1', mode: 'tamsel2m', instruction: 'Gold', lookId: '' },
  ...{ bodyImage: 'data:image/png;base64,AA==', fabricImage: null, designImage: null },
};

test('another service makes the pictures once its address is set', async () => {
  const asked: IncomingMessage[] = [];
  const service = createServer((request, response) => {
    asked.push(request);
    const { host } = request.headers;
    // `/look.png` is missing here on purpose of the branch below: an unlisted path gets the plain
    // bytes `picture` with an image type.
    const answers: Record<string, object> = {
      '/tryon/tamsel2m/analyze': { ok: false, error: 'The photo is too dark.' },
      '/tryon/tamsel2m/render': { ok: true, imageUrl: `http://${host}/look.png` },
    };
    const answer = answers[request.url ?? ''];
    response.setHeader('content-type', answer ? 'application/json' : 'image/png');
    response.end(answer ? JSON.stringify(answer) : 'picture');
  });
  await new Promise<void>((resolve) => service.listen(0, '127.0.0.1', resolve));
  // Port 0 lets the system pick a free port, known only once the server listens. The variable must
  // be set before `createRenderer`, which reads it a single time.
  process.env.TRYON_SERVICE_ADDRESS = `http://127.0.0.1:${(service.address() as AddressInfo).port}`;
  process.env.TRYON_SERVICE_KEY = 'key';
  const renderer = createRenderer();
  await expect(renderer.analyze(look)).rejects.toThrow('The photo is too dark.');
  const analysis = { analysisText: '', analysisJson: null, renderInstruction: '' };
  const { bytes, type } = await renderer.render({ ...look, ...analysis }, '1');
  expect([Buffer.from(bytes).toString(), type]).toEqual(['picture', 'image/png']);
  expect(asked[0]?.headers.authorization).toBe('Bearer key');
  service.close();
});
