import { t } from '#/base/i18n';
import { Card, FormRow } from '#/ui';
import { type Attachments, AttachmentTiles } from '#/views/attachments';

interface TicketFilesCardProps {
  readonly of: Attachments;
  readonly wrong?: string;
}

export function TicketFilesCard({ of: files, wrong }: TicketFilesCardProps) {
  const isFile = files.spec.from === 'file';
  const name = isFile ? t('上传文件') : t('上传截图');
  return (
    <Card>
      <FormRow
        label={name}
        error={wrong}
        below={
          <AttachmentTiles
            of={files}
            hint={name}
            note={
              isFile
                ? t('可上传5个文件,每个文件大小不得超过8M,支持的格式有: jpg/bmp/png/gif/pdf')
                : t('可上传5个图片,每个图片大小不得超过8M,支持的格式有: jpg/bmp/png/gif')
            }
          />
        }
      />
    </Card>
  );
}
