import { blocks } from './blocks';

/** The staff's desk. Settings scroll it. */
export const ConsoleScreen = () => (
  <>
    {blocks.map((Block, index) => (
      <Block key={index} />
    ))}
  </>
);
