/*
 * Turns a look into an analysis and a picture, in one of two ways behind the same interface. With
 * a service address in the environment, both steps are posted to that service and its replies are
 * verified; without one, the given pictures are merely put together here as an SVG and drawn as a
 * PNG. The analysis comes first, because rendering takes the look together with the analysis.
 */
import type { ApiPath, ReplyOf, RequestOf, SentFile } from '../../../../contract/api';
import { analyzeLook, renderLook } from '../../../../contract/tryOn';
import { Refusal } from '../../area';
import { drawn } from '../../cards/rendering/drawn';
import { fieldsOf } from '../../fields';
import { composeLook, lookSize } from './composedLook';

/** In milliseconds. The phone waits a little longer. */
const deadline = 55_000;

export type Look = RequestOf<typeof analyzeLook>;
type Analysis = ReplyOf<typeof analyzeLook>;

/** Makes the pictures of looks. */
export interface Renderer {
  analyze(look: Look): Promise<Analysis>;
  render(look: Look & Analysis, me: string): Promise<SentFile>;
}

/**
 * The keys are the fields of a look to check, and their order is the order of the words in the
 * sentence.
 */
const names = { bodyImage: 'the photo', fabricImage: 'the fabric', designImage: 'the style' };

/** Only puts the given pictures together, and says so. */
const composer: Renderer = {
  async analyze(look) {
    // With all three pictures, the joined list is `the photo, the fabric, the style`, and the last
    // comma gives way: `the photo, the fabric and the style`. A single picture has no comma and
    // stays as it is.
    const given = Object.entries(names)
      .filter(([name]) => look[name as keyof typeof names])
      .map(([, words]) => words);
    const listed = given.join(', ').replace(/, ([^,]*)$/, ' and $1');
    return {
      analysisText: `This preview is put together from ${listed}. It doesn’t show how the garment would fit.`,
      analysisJson: { composed: true },
      renderInstruction: look.instruction,
    };
  },
  async render(look, me) {
    return { bytes: await drawn(me, 'svg', lookSize, composeLook(look)), type: 'image/png' };
  },
};

/** A service that answers the paths of `contract/tryOn.ts` itself, below this address. */
function rendererAt(address: string): Renderer {
  // Takes the path and the reply's check from the contract, so analysis and rendering share one
  // way of asking and failing.
  async function ask<Reply>({ path, reply }: ApiPath<object, Reply>, look: Look): Promise<Reply> {
    const response = await fetch(address + path, {
      method: 'POST',
      headers: {
        'content-type': 'application/json',
        authorization: `Bearer ${process.env.TRYON_SERVICE_KEY ?? ''}`,
      },
      body: JSON.stringify(look),
      signal: AbortSignal.timeout(deadline),
    });
    // The body is read before the status is judged, because a refusal carries its explanation
    // there. A body that isn't JSON throws here, as an ordinary error and not as a `Refusal`.
    const answer: unknown = await response.json();
    const { ok, error } = fieldsOf(answer);
    if (response.ok && ok === true) return reply.verify(answer);
    throw new Refusal(422, 'no_look', typeof error === 'string' ? error : 'There is no picture.');
  }
  return {
    analyze: (look) => ask(analyzeLook, look),
    async render(look) {
      const { imageUrl } = await ask(renderLook, look);
      // The service replies with an address only, so the bytes take a second request, with a time
      // limit of its own.
      const response = await fetch(imageUrl, { signal: AbortSignal.timeout(deadline) });
      if (!response.ok) throw new Error(`The picture of a look answers ${response.status}.`);
      const type = response.headers.get('content-type') ?? 'image/png';
      return { bytes: new Uint8Array(await response.arrayBuffer()), type };
    },
  };
}

export function createRenderer(): Renderer {
  // Read once for each renderer, so a later change of the variable doesn't affect one that already
  // exists.
  const address = process.env.TRYON_SERVICE_ADDRESS;
  return address ? rendererAt(address) : composer;
}
