import { Button } from '../basic/button';
import { showOver } from '../basic/over';
import { Picture } from '../basic/picture';
import css from './flow.module.css';
import { Fold } from './fold';

interface FlowProps {
  readonly title: string;
  /** A picture of the steps, and its width by its height. */
  readonly of: string;
  readonly ratio: number;
}

/** The steps of something that takes days, folded away; a tap shows them over the whole screen. */
export function Flow({ title, of: picture, ratio }: FlowProps) {
  const steps = (
    <div class={css.flow} style={{ aspectRatio: ratio }}>
      <Picture of={picture} size="full" />
    </div>
  );
  const enlarge = () =>
    showOver((close) => ({
      look: 'full',
      label: title,
      children: (
        <div class={css.large} onClick={() => close()}>
          {steps}
        </div>
      ),
    }));
  return (
    <Fold title={title}>
      <Button look="bare" wide label={title} onTap={enlarge}>
        {steps}
      </Button>
    </Fold>
  );
}
