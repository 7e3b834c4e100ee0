import { expect, test } from 'vitest';
import { holdPageEvents, onPageEvent, tellPage } from './page-events.ts';

test('what was asked before anybody could answer is asked again, once', () => {
  const heard: unknown[] = [];
  const answerEarlyRequests = holdPageEvents('orvane:settings-open');
  tellPage('orvane:settings-open', { anchor: 'keys' });
  const stop = onPageEvent('orvane:settings-open', (request) => heard.push(request?.anchor));
  answerEarlyRequests();
  tellPage('orvane:settings-open');
  stop();
  expect(heard).toEqual(['keys', undefined]);
});
