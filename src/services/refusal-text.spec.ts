import { BackendError } from './backend-error';
import { refusalText } from './refusal-text';

it.each([
  ['Tool is gone', 'Tool is gone'],
  ['"Tool is gone"', 'Tool is gone'],
  ['[{"errorCode":"X","message":"Tool is gone"}]', 'Tool is gone'],
  ['{"response":{"body":"{\\"message\\":\\"Tool is gone\\"}"}}', 'Tool is gone'],
  ['{"status":500}', undefined],
  ['{"message":', undefined],
  ['<html>Bad Gateway</html>', undefined],
  ['', undefined],
])('finds the sentence in %s', (answer, sentence) => {
  expect(refusalText(new BackendError(400, answer))).toBe(sentence);
});
