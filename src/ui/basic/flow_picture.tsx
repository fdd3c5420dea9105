import { Button } from './button';
import css from './flow_picture.module.css';
import { showOver } from './over';
import { Picture } from './picture';

interface FlowPictureProps {
  readonly of: string;
  /** What it shows. */
  readonly label: string;
}

/** The steps of something in one wide picture; a tap shows it upright, twice as large. */
export const FlowPicture = ({ of: picture, label }: FlowPictureProps) => {
  const [, width, height] = /viewBox="0 0 (\d+) (\d+)"/.exec(picture)!;
  const flow = (
    <div class={css.flow} style={{ aspectRatio: `${width} / ${height}` }}>
      <Picture of={picture} size="full" />
    </div>
  );
  const enlarge = () =>
    showOver((close) => ({
      look: 'full',
      label,
      children: (
        <div class={css.large} onClick={() => close()}>
          {flow}
        </div>
      ),
    }));
  return (
    <Button look="bare" wide label={label} onTap={enlarge}>
      {flow}
    </Button>
  );
};
