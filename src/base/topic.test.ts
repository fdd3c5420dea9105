import { expect, test, vi } from 'vitest';
import { Topic } from './topic';

test('publish() reaches all current subscribers, even if one of them throws', () => {
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  const topic = new Topic<number>();
  const heard: string[] = [];
  const left = new AbortController();
  topic.subscribe((news) => {
    heard.push(`first ${news}`);
    topic.subscribe((later) => heard.push(`late ${later}`), left.signal);
    throw new Error('first');
  }, left.signal);
  topic.subscribe((news) => heard.push(`second ${news}`));

  topic.publish(1);
  expect(heard).toEqual(['first 1', 'second 1']);
  expect(complaint).toHaveBeenCalledOnce();

  left.abort();
  topic.publish(2);
  expect(heard.slice(2)).toEqual(['second 2']);
  complaint.mockRestore();
});
