import { Button } from './button';
import css from './flow_picture.module.css';
import { Icon } from './icon';
import { showPopup } from './popup';

interface FlowPictureProps {
  readonly of: string;
  /** For screen readers: what the picture shows. */
  readonly label: string;
}

/** A wide picture of the steps of a process. A tap shows it enlarged and rotated by 90 degrees. */
export const FlowPicture = ({ of: picture, label }: FlowPictureProps) => {
  const [, width, height] = /viewBox="0 0 (\d+) (\d+)"/.exec(picture)!;
  const flow = (
    <div class={css.flow} style={{ aspectRatio: `${width} / ${height}` }}>
      <Icon of={picture} size="full" />
    </div>
  );
  const enlarge = () =>
    showPopup((close) => ({
      variant: 'full',
      label,
      children: (
        <div class={css.large} onClick={() => close()}>
          {flow}
        </div>
      ),
    }));
  return (
    <Button variant="bare" wide label={label} onTap={enlarge}>
      {flow}
    </Button>
  );
};
