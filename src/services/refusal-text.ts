import { BackendError } from './backend-error';

/** Where an answer can hold its sentence. */
const members = ['response', 'body', 'message', 'errorMessage', 'error'];

/** What the organisation says to a refused request, in whatever form it came; undefined if it is no sentence. */
export function refusalText(error: unknown): string | undefined {
  return error instanceof BackendError ? sentenceIn(error.responseText) : undefined;
}

function sentenceIn(answer: unknown): string | undefined {
  if (typeof answer === 'string') {
    const text = answer.trim();
    const isSentence = text && !/^[<{[]/.test(text);
    return parsed(text, (value) => sentenceIn(value)) ?? (isSentence ? text : undefined);
  }
  if (Array.isArray(answer)) return answer.map(sentenceIn).find(Boolean);
  if (!answer || typeof answer !== 'object') return undefined;
  return members.map((name) => sentenceIn((answer as Record<string, unknown>)[name])).find(Boolean);
}

function parsed(text: string, read: (value: unknown) => string | undefined): string | undefined {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    return undefined;
  }
  return read(value);
}
