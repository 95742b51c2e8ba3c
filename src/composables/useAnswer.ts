import { ref, type Ref } from 'vue'

/** A popup that is asked and answers once: whoever opened it gets the choice, or nothing when it was left. */
export function useAnswer<Q, A>(): {
  open: Ref<boolean>
  question: Ref<Q | undefined>
  ask: (question: Q) => Promise<A | undefined>
  answer: (answer?: A) => void
} {
  const open = ref(false)
  const question = ref<Q>() as Ref<Q | undefined>
  let settle: (answer?: A) => void = () => undefined
  return {
    open,
    question,
    ask: given => {
      settle()
      question.value = given
      open.value = true
      return new Promise(resolve => (settle = resolve))
    },
    answer: given => {
      open.value = false
      settle(given)
    },
  }
}
